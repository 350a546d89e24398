namespace Backend;

/// <summary>The replacement of a whole node by a value; null removes it.</summary>
internal readonly record struct NodeWrite(string[] Path, object? Value)
{
    public static List<object?> ToData(IEnumerable<NodeWrite> writes) =>
        [.. writes.Select(static w => CallData.CreateMap(("path", NodePath.Join(w.Path)), ("value", w.Value)))];

    public static List<NodeWrite> FromData(object? data) =>
        [.. Tree.Children(data).Select(static i => new CallData(i.Value)).Select(
            static w => new NodeWrite(NodePath.Split(w.GetText("path")), w["value"]))];
}
