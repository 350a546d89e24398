using System.Data.Common;
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Finds out where a node differs at two places that keep it, without a look at what is the same: it may hold
/// years. Each part is known by its digest and the path at which the next one begins.</summary>
internal static class NodeParts
{
    private const int OfPart = 2000;

    /// <summary>Characters. Whoever differs in more reads all of it.</summary>
    private const int MostDiffering = 1 << 20;

    /// <summary>The largest node has half of it. Each costs a question to the database.</summary>
    private const int MostParts = 2000;

    private const string Rows = "SELECT path, kind, value FROM nodes WHERE " + NodeStore.Within;

    /// <summary>A line for each part. The last one has no end.</summary>
    public static string Of(CloudStore store, string instance, ReadOnlySpan<string> path)
    {
        StringBuilder parts = new();
        using PartDigest digest = new();
        var count = 0;
        store.Each(
            $"{Rows} ORDER BY path",
            row =>
            {
                if (++count > OfPart)
                {
                    parts.Append(digest.End()).Append(' ').Append(row.GetString(0)).Append('\n');
                    count = 1;
                }

                digest.Add(row);
            },
            NodeStore.RangeOf(instance, path));
        return parts.Append(digest.End()).ToString();
    }

    /// <summary>What is here in the place of each part that isn't the same: texts, as they are kept. None if that is
    /// too much to tell apart.</summary>
    /// <param name="known">The parts that the other place has.</param>
    public static List<object?>? Differing(CloudStore store, string instance, ReadOnlySpan<string> path, string known)
    {
        if (known.AsSpan().Count('\n') >= MostParts)
            return null;
        var range = NodeStore.RangeOf(instance, path);
        return store.Read(() =>
        {
            List<object?> answer = [];
            var length = 0;
            foreach (var (from, end) in RangesOf(store, range, known))
            {
                List<object?> texts = [from, end];
                store.While(
                    $"{Rows} ORDER BY path",
                    row =>
                    {
                        for (var column = 0; column < 3; column++)
                            texts.Add(row.GetString(column));
                        length += row.GetString(0).Length + row.GetString(2).Length;
                        return length <= MostDiffering;
                    },
                    Part(range, from, end));
                // A stranger may ask for the same long value in thousands of parts.
                if (length > MostDiffering)
                    return null;
                answer.Add(texts);
            }

            return answer;
        });
    }

    /// <summary>Takes over what differs at the other place.</summary>
    public static void Take(
        CloudStore store, NodeStore nodes, string instance, ReadOnlySpan<string> path, object? parts)
    {
        var range = NodeStore.RangeOf(instance, path);
        foreach (var part in Tree.Children(parts))
        {
            List<string> texts = [.. ((IReadOnlyList<object?>)part.Value).Select(static text => (string)text!)];
            store.Run(
                $"DELETE FROM nodes WHERE {NodeStore.Within} AND path >= $5 AND path < $6",
                [.. range, texts[0], texts[1]]);
            nodes.Insert(instance, texts.Skip(2).Chunk(3).Select(static row => (row[0], row[1], row[2])));
        }
    }

    /// <summary>The rows of a range from here to there. With two beginnings or ends, a database would look through all
    /// that lies between the farther ones.</summary>
    private static object?[] Part(object?[] range, string from, string end)
    {
        var inner = (string)range[3]!;
        return
        [
            range[0], IsInside(from) ? from : range[1], IsInside(end) ? end : range[2], inner,
        ];

        bool IsInside(string path) => path.Length > 0 && path != NodeStore.Last
            && path.StartsWith(inner, StringComparison.Ordinal);
    }

    /// <summary>From where to where each part reaches that isn't the same here.</summary>
    private static List<(string From, string End)> RangesOf(CloudStore store, object?[] range, string known)
    {
        var parts = known.Split('\n').Select(static line => line.Split(' ', 2)).ToList();
        var ends = parts.ConvertAll(static part => part.ElementAtOrDefault(1) ?? NodeStore.Last);
        // As the database orders them.
        var bytes = ends.ConvertAll(Encoding.UTF8.GetBytes);
        List<(string From, string End)> differing = [];
        using PartDigest digest = new();
        var at = 0;
        store.Each(
            $"{Rows} ORDER BY path",
            row =>
            {
                while (at < parts.Count - 1 && row.Utf8(0).SequenceCompareTo(bytes[at]) >= 0)
                    Finish();
                digest.Add(row);
            },
            range);
        while (at < parts.Count)
            Finish();
        return differing;

        void Finish()
        {
            if (digest.End() != parts[at][0])
                differing.Add((at == 0 ? "" : ends[at - 1], ends[at]));
            at++;
        }
    }

    private sealed class PartDigest : IDisposable
    {
        private const int AtOnce = 1 << 16;

        private readonly IncrementalHash _hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        private byte[] _rows = new byte[2 * AtOnce];
        private int _length;

        /// <summary>For each of a million rows.</summary>
        public void Add(DbDataReader row)
        {
            for (var column = 0; column < 3; column++)
            {
                var text = row.Utf8(column);
                var begin = _length + sizeof(int);
                if (begin + text.Length > _rows.Length)
                    Array.Resize(ref _rows, 2 * (begin + text.Length));
                // With its length, or two rows could pass for others.
                BitConverter.TryWriteBytes(_rows.AsSpan(_length), text.Length);
                text.CopyTo(_rows.AsSpan(begin));
                _length = begin + text.Length;
            }

            if (_length > AtOnce)
                Take();
        }

        public string End()
        {
            Take();
            return Convert.ToHexStringLower(_hash.GetHashAndReset());
        }

        public void Dispose() => _hash.Dispose();

        private void Take()
        {
            _hash.AppendData(_rows, 0, _length);
            _length = 0;
        }
    }
}
