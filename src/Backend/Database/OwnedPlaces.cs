namespace Backend;

/// <summary>Where in a tree nodes belong to somebody or are guarded: "v1/users" and the like. There are few such
/// places, and they are remembered, for to look for them among all that is everybody's takes long.</summary>
internal sealed class OwnedPlaces(NodeStore nodes, string instance)
{
    private const int AtOnce = 1000;

    /// <summary>Whoever makes and leaves more of them than that gets what is above them counted as guarded.</summary>
    private const int MostLookedAt = 20;

    private SortedSet<string>? _known;

    /// <summary>The names that make a place one of these.</summary>
    public required string[] Names { get; init; }

    public SortedSet<string> All => _known ??= Find();

    /// <summary>Whether there is anything in one of them that lies below this path.</summary>
    public bool AreBelow(ReadOnlySpan<string> path)
    {
        var at = NodePath.Join(path);
        var left = MostLookedAt;
        foreach (var place in at.Length == 0 ? All : All.GetViewBetween(at + "/", at + "0"))
            if (left-- == 0 || nodes.Has(instance, place.Split('/')))
                return true;
        return false;
    }

    public bool IsNew(string[] path) => PlaceOf(path) is { } place && !All.Contains(place);

    /// <summary>Somebody writes this, here or at another server. Nothing is forgotten: a removal may yet be taken
    /// back.</summary>
    public void Learn(NodeWrite write)
    {
        if (_known is null || write.Value is null)
            return;
        if (PlaceOf(write.Path) is { } place)
            _known.Add(place);
        else
            LearnIn(write.Path, write.Value);
    }

    /// <summary>Too much was written to tell it.</summary>
    public void Forget() => _known = null;

    private void LearnIn(string[] path, object value)
    {
        foreach (var (name, child) in Tree.Children(value))
            if (Names.Contains(name))
                _known!.Add(NodePath.Join([.. path, name]));
            else if (child is not (string or long or bool or double))
                LearnIn([.. path, name], child);
    }

    private string? PlaceOf(string[] path) =>
        Array.FindIndex(path, Names.Contains) is var last and >= 0 ? NodePath.Join(path.AsSpan(0, last + 1)) : null;

    /// <summary>Goes through everybody's nodes, and past whatever is in such a place.</summary>
    private SortedSet<string> Find()
    {
        SortedSet<string> found = new(StringComparer.Ordinal);
        for (string? after = ""; after is not null;)
        {
            var paths = nodes.PathsAfter(instance, after, AtOnce);
            after = paths.Count == AtOnce ? paths[^1] : null;
            foreach (var path in paths)
                if (PlaceOf(path.Split('/')) is { } place)
                {
                    found.Add(place);
                    after = MapRow.End(place + "/");
                    break;
                }
        }

        return found;
    }
}
