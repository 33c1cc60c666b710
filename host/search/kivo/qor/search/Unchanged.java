package kivo.qor.search;

/**
 * A case of another relation ends in the same way on two builds of the engine: a change of the
 * engine leaves its outcome as it was. So the expected case is the same, and `Search` plays it on the
 * other build.
 */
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
