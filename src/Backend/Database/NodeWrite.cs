namespace Backend;

/// A whole node is replaced by a value; by none, it is removed.
internal readonly record struct NodeWrite(string[] Path, object? Value);
