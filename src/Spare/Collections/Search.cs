using System.Diagnostics.CodeAnalysis;

namespace Orvo.Core.Algorithm;

/// <summary>Traverses a graph, given by a root and the neighbours of each node. Each node is visited at most
/// once.</summary>
public static class Search
{
    /// <summary>Visits a node. Returns false to end the search.</summary>
    public delegate bool Visit<in T>(T node);

    public delegate IEnumerable<T> Adjacent<T>(T node);

    public static void BreadthFirstSearch<T>(T root, Visit<T> visit, Adjacent<T> adjacent)
    {
        Queue<T> waiting = new([root]);
        Walk(root, visit, adjacent, waiting.TryDequeue, waiting.Enqueue);
    }

    /// <summary>Traverses depth first. Of a node's neighbours the last one is visited first.</summary>
    public static void DepthFirstSearch<T>(T root, Visit<T> visit, Adjacent<T> adjacent)
    {
        Stack<T> waiting = new([root]);
        Walk(root, visit, adjacent, waiting.TryPop, waiting.Push);
    }

    private delegate bool TryTake<T>([MaybeNullWhen(false)] out T node);

    private static void Walk<T>(T root, Visit<T> visit, Adjacent<T> adjacent, TryTake<T> take, Action<T> add)
    {
        HashSet<T> seen = [root];
        while (take(out var node))
        {
            if (!visit(node))
                return;
            foreach (var neighbour in adjacent(node))
            {
                if (seen.Add(neighbour))
                    add(neighbour);
            }
        }
    }
}
