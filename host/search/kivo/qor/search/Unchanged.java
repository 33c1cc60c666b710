package kivo.qor.search;

/** A change of the engine leaves the end of a relation's cases as it was. The reference is played on another build. */
record Unchanged(Relation cases) implements Relation {
    @Override
    public Case any(CaseGenerator generator) {
        return cases.any(generator);
    }

    @Override
    public Case reference(Case other) {
        return other;
    }
}
