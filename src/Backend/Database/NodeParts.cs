using System.Buffers;
using System.Data.Common;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>All that lies from one path up to another. Who has the same digest has the same there.</summary>
/// <param name="Rows">How many were read to find it out; none if it was known.</param>
internal readonly record struct NodePart(string Start, string Stop, string Digest, int Rows = 0);

/// <summary>Finds out where a node differs at two places that keep it, without a look at what is the same: it may hold
/// years. Each part is told by its digest and the path at which the next one begins.</summary>
internal static class NodeParts
{
    /// <summary>Rows, on average.</summary>
    private const int OfPart = 256;

    /// <summary>However many years somebody has: each takes a search of its own.</summary>
    private const int MostParts = 10_000;

    /// <summary>Characters. Whoever differs in more reads all of it.</summary>
    private const int MostDiffering = 1 << 20;

    private const string Rows = $"SELECT path, value FROM maps WHERE {NodeStore.Within} ORDER BY path";

    /// <summary>All of a node. The first part begins with it, and the last one ends with it.</summary>
    public static List<NodePart> Of(CloudStore store, string tree, string[] path) => store.Read(() =>
    {
        var (at, end) = BoundsOf(tree, path);
        List<NodePart> parts = [];
        using PartDigest digest = new();
        foreach (var known in KnownParts.Of(store, tree, path))
        {
            if (known.Start != at)
                Cut(known.Start);
            parts.Add(known);
            at = known.Stop;
        }

        if (at != end)
            Cut(end);
        return parts;

        void Cut(string stop)
        {
            store.Each(
                Rows,
                row =>
                {
                    if (digest.Rows > 0 && IsStart(row.Utf8(0)))
                        End(row.GetString(0));
                    digest.Add(row);
                },
                at, stop);
            End(stop);
        }

        void End(string stop)
        {
            parts.Add(digest.End(at, stop));
            at = stop;
        }
    });

    /// <summary>A line for each part. The last one has no end.</summary>
    public static string ToText(IReadOnlyList<NodePart> parts) => string.Join(
        '\n', parts.SkipLast(1).Select(static part => $"{part.Digest} {part.Stop}").Append(parts[^1].Digest));

    /// <summary>What is here in the place of each part that isn't the same: texts, as they are kept. None if that is
    /// too much to tell apart.</summary>
    /// <param name="known">The parts that the other place has.</param>
    /// <param name="read">Gets those that were not known here.</param>
    public static List<object?>? Differing(
        CloudStore store, string tree, string[] path, string known, List<NodePart> read)
    {
        // A stranger may ask for the same rows in thousands of parts.
        if (known.AsSpan().Count('\n') >= MostParts)
            return null;
        var others = FromText(known, tree, path);
        // Beside a node may lie somebody else's whose name begins alike.
        var areInside = others.SkipLast(1).All(part => IsInside(others[0].Start, part.Stop));
        return !areInside || !others.TrueForAll(IsInOrder) ? null : store.Read(() =>
        {
            var own = KnownParts.Of(store, tree, path).ToDictionary(
                static part => (part.Start, part.Stop), static part => part.Digest);
            using PartDigest digest = new();
            List<object?> answer = [];
            var length = 0;
            foreach (var (start, stop, other, _) in others)
            {
                if (!own.TryGetValue((start, stop), out var present))
                {
                    store.Each(Rows, digest.Add, start, stop);
                    read.Add(digest.End(start, stop));
                    present = read[^1].Digest;
                }

                if (present == other)
                    continue;
                List<object?> texts = [start, stop];
                store.While(
                    Rows,
                    row =>
                    {
                        for (var column = 0; column < 2; column++)
                            texts.Add(row.GetString(column));
                        length += row.GetString(0).Length + row.GetString(1).Length;
                        return length <= MostDiffering;
                    },
                    start, stop);
                if (length > MostDiffering)
                    return null;
                answer.Add(texts);
            }

            return answer;
        });
    }

    /// <summary>Takes over what differs at the other place.</summary>
    public static void Take(CloudStore store, NodeStore nodes, string tree, string[] path, object? parts)
    {
        var (first, last) = BoundsOf(tree, path);
        foreach (var part in Tree.Children(parts))
        {
            List<string> texts = [.. ((IReadOnlyList<object?>)part.Value).Select(static text => (string)text!)];
            // Nothing else is touched, whatever the other place names.
            var start = IsInside(first, texts[0]) ? texts[0] : first;
            var stop = IsInside(first, texts[1]) ? texts[1] : last;
            store.Run($"DELETE FROM maps WHERE {NodeStore.Within}", start, stop);
            nodes.Insert(texts.Skip(2).Chunk(2).Select(static row => (row[0], row[1])));
        }
    }

    /// <summary>What lies there now, whosever it is. None if that is more rows than wanted.</summary>
    public static NodePart? Read(CloudStore store, string start, string stop, int most)
    {
        using PartDigest digest = new();
        store.While(
            Rows,
            row =>
            {
                digest.Add(row);
                return digest.Rows <= most;
            },
            start, stop);
        return digest.Rows <= most ? digest.End(start, stop) : null;
    }

    /// <summary>Whether a part begins here. The path alone tells it: so all places cut alike, and go on doing so
    /// whatever is written elsewhere.</summary>
    public static bool IsStart(ReadOnlySpan<byte> path)
    {
        var sum = 0u;
        foreach (var eight in MemoryMarshal.Cast<byte, ulong>(path))
            sum = BitOperations.Crc32C(sum, eight);
        foreach (var one in path[^(path.Length % sizeof(ulong))..])
            sum = BitOperations.Crc32C(sum, one);
        return sum % OfPart == 0;
    }

    private static (string Start, string Stop) BoundsOf(string tree, string[] path) =>
        MapRow.PathOf([tree, .. path]) is var map ? (map, MapRow.End(map)) : default;

    private static List<NodePart> FromText(string text, string tree, string[] path)
    {
        var (start, end) = BoundsOf(tree, path);
        List<NodePart> parts = [];
        foreach (var line in text.Split('\n'))
        {
            var (digest, stop) = line.Split(' ', 2) is [var first, var next] ? (first, next) : (line, end);
            parts.Add(new(start, stop, digest));
            start = stop;
        }

        return parts;
    }

    private static bool IsInside(string map, string place) => place.StartsWith(map, StringComparison.Ordinal);

    /// <summary>As the database orders them.</summary>
    private static bool IsInOrder(NodePart part) =>
        Encoding.UTF8.GetBytes(part.Start).AsSpan().SequenceCompareTo(Encoding.UTF8.GetBytes(part.Stop)) < 0;

    private sealed class PartDigest : IDisposable
    {
        private const int AtOnce = 1 << 16;

        private readonly IncrementalHash _hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        private byte[] _rows = ArrayPool<byte>.Shared.Rent(2 * AtOnce);
        private int _length;

        /// <summary>Since the last end.</summary>
        public int Rows { get; private set; }

        /// <summary>For each of a million rows.</summary>
        public void Add(DbDataReader row)
        {
            for (var column = 0; column < 2; column++)
            {
                var text = row.Utf8(column);
                var begin = _length + sizeof(int);
                if (begin + text.Length > _rows.Length)
                    Grow(begin + text.Length);
                // With its length, or two rows could pass for others.
                BitConverter.TryWriteBytes(_rows.AsSpan(_length), text.Length);
                text.CopyTo(_rows.AsSpan(begin));
                _length = begin + text.Length;
            }

            Rows++;
            if (_length > AtOnce)
                Take();
        }

        public NodePart End(string start, string stop)
        {
            Take();
            NodePart part = new(start, stop, Convert.ToHexStringLower(_hash.GetHashAndReset()), Rows);
            Rows = 0;
            return part;
        }

        public void Dispose()
        {
            _hash.Dispose();
            ArrayPool<byte>.Shared.Return(_rows);
        }

        private void Grow(int length)
        {
            var rows = ArrayPool<byte>.Shared.Rent(2 * length);
            _rows.AsSpan(0, _length).CopyTo(rows);
            ArrayPool<byte>.Shared.Return(_rows);
            _rows = rows;
        }

        private void Take()
        {
            _hash.AppendData(_rows, 0, _length);
            _length = 0;
        }
    }
}
