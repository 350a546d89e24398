namespace Backend;

/// <summary>Parts of a large node that are added to it one after the other: others are answered in between.</summary>
internal static class NodePieces
{
    /// <summary>The entries of a map may come one after the other.</summary>
    /// <param name="most">Characters of each.</param>
    public static IEnumerable<(string[] Path, object Value)> Of(string[] path, object value, int most)
    {
        if (value is not SortedDictionary<string, object> map || Tree.LengthOf(value) <= most)
        {
            yield return (path, value);
            yield break;
        }

        SortedDictionary<string, object> piece = new(Tree.KeyOrder);
        var size = 0;
        foreach (var (name, child) in map)
        {
            var more = name.Length + Tree.LengthOf(child);
            if (more > most)
            {
                foreach (var inner in Of([.. path, name], child, most))
                    yield return inner;
                continue;
            }

            if (size + more > most)
            {
                yield return (path, piece);
                (piece, size) = (new(Tree.KeyOrder), 0);
            }

            piece[name] = child;
            size += more;
        }

        if (piece.Count > 0)
            yield return (path, piece);
    }
}
