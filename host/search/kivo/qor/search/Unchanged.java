package kivo.qor.search;

/** A change of the engine leaves the end of a relation's cases as it was. The reference is played on another build. */
record Unchanged(Relation relation) implements Relation {
    @Override
    public Case randomCase(CaseGenerator cases) {
        return relation.randomCase(cases);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested;
    }
}
