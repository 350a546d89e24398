namespace Backend;

/// What a listener hears: what the node holds now, or why it can't be told.
public readonly record struct DatabaseEvent(DataSnapshot? Snapshot, CloudException? Error);
