namespace Tamsil.Graphics;

/// <summary>Triangulates polygons by ear clipping. Self-intersecting ones are triangulated as far as
/// possible.</summary>
public static class Tessellate
{
    /// <summary>Adds three indices per triangle. A negative count means all vertices.</summary>
    public static void EarCut(
        IReadOnlyList<Vector2> vertices, List<int> resultIndices, int vertexStart = 0, int vertexCount = -1)
    {
        if (vertexCount < 0)
            vertexCount = vertices.Count;
        if (vertexCount < 3)
            return;
        var candidates = Enumerable.Range(vertexStart, vertexCount).ToList();
        if (!IsClockWise(vertices, vertexStart, vertexCount))
            candidates.Reverse();
        while (candidates.Count > 2 && GetEar(vertices, candidates, resultIndices, vertexStart, vertexCount))
        {
        }
    }

    public static bool IsClockWise(IReadOnlyList<Vector2> vertices, int vertexStart, int vertexCount)
    {
        var area = 0f;
        for (var i = 0; i < vertexCount; i++)
            area += Vector2.Cross(vertices[vertexStart + i], vertices[vertexStart + (i + 1) % vertexCount]);
        return area < 0;
    }

    /// <summary>Goes around the polygon once, and cuts off all ears. Returns false if there were none.</summary>
    public static bool GetEar(
        IReadOnlyList<Vector2> vertices, List<int> candidateIndices, List<int> resultIndices, int vertexStart,
        int vertexCount)
    {
        var hasCut = false;
        for (var i = 0; i < candidateIndices.Count;)
        {
            if (candidateIndices.Count == 3)
            {
                resultIndices.AddRange(candidateIndices);
                candidateIndices.Clear();
                return true;
            }

            var previous = candidateIndices[i == 0 ? ^1 : i - 1];
            var current = candidateIndices[i];
            var next = candidateIndices[(i + 1) % candidateIndices.Count];
            if (!IsEar(previous, current, next))
            {
                i++;
                continue;
            }

            resultIndices.AddRange([previous, current, next]);
            candidateIndices.RemoveAt(i);
            hasCut = true;
        }

        return hasCut;

        bool IsEar(int previous, int current, int next)
        {
            var a = vertices[previous];
            var b = vertices[current];
            var c = vertices[next];
            if (Vector2.Cross(a - b, c - b) <= 0)
                return false;
            for (var i = vertexStart; i < vertexStart + vertexCount; i++)
            {
                if (i != previous && i != current && i != next
                    && (Contains(a, b, c, vertices[i]) || IsBetween(a, c, vertices[i])))
                {
                    return false;
                }
            }

            return true;
        }
    }

    /// <summary>Whether the point is inside the triangle, but not on its edges or corners.</summary>
    public static bool Contains(Vector2 a, Vector2 b, Vector2 c, Vector2 p)
    {
        var ab = Vector2.Cross(b - a, p - b);
        var bc = Vector2.Cross(c - b, p - c);
        var ca = Vector2.Cross(a - c, p - a);
        return ab > 0 && bc > 0 && ca > 0 || ab < 0 && bc < 0 && ca < 0;
    }

    /// <summary>Whether the point is on the line between two others. A cut there would leave a polygon that touches
    /// itself.</summary>
    private static bool IsBetween(Vector2 a, Vector2 b, Vector2 p) =>
        Vector2.Cross(b - a, p - a) == 0 && Vector2.Dot(a - p, b - p) < 0;
}
