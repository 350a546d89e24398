using System.Diagnostics.CodeAnalysis;

namespace Orvo.Core.Algorithm;

/// <summary>Traverses a graph, given by a root and the neighbours of each node. Each node is visited at most
/// once.</summary>
public static class Search
{
    /// <summary>Visits a node. Returns false to end the search.</summary>
    public delegate bool Visit<in T>(T node);

    /// <summary>Returns the neighbours of a node.</summary>
    public delegate IEnumerable<T> Adjacent<T>(T node);

    public static void BreadthFirstSearch<T>(T root, Visit<T> visit, Adjacent<T> adjacent)
    {
        Queue<T> pending = new([root]);
        Traverse(root, visit, adjacent, pending.TryDequeue, pending.Enqueue);
    }

    /// <summary>Traverses depth first. Of a node's neighbours the last one is visited first.</summary>
    public static void DepthFirstSearch<T>(T root, Visit<T> visit, Adjacent<T> adjacent)
    {
        Stack<T> pending = new([root]);
        Traverse(root, visit, adjacent, pending.TryPop, pending.Push);
    }

    private delegate bool TryRemoveNext<T>([MaybeNullWhen(false)] out T node);

    private static void Traverse<T>(
        T root, Visit<T> visit, Adjacent<T> adjacent, TryRemoveNext<T> tryRemoveNext, Action<T> add)
    {
        HashSet<T> visited = [root];
        while (tryRemoveNext(out var node))
        {
            if (!visit(node))
                return;
            foreach (var neighbour in adjacent(node))
            {
                if (visited.Add(neighbour))
                    add(neighbour);
            }
        }
    }
}
