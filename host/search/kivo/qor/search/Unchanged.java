package kivo.qor.search;

/** A change of the engine leaves the end of a relation's cases as it was. The reference is played on another build. */
record Unchanged(Relation cases) implements Relation {
    @Override
    public Case randomCase(CaseGenerator generator) {
        return cases.randomCase(generator);
    }

    @Override
    public Case expectedCase(Case other) {
        return other;
    }
}
