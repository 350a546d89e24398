using Orvo.Core.Extensions;

namespace Tamsil.Graphics;

/// <summary>Adds closed polygons to a mesh, as an outline with sharp corners or filled.</summary>
public static class Path
{
    private const float MinSquaredLength = 0.001f;
    private const float MinLength = 0.00001f;

    /// <summary>The two parallel lines along an edge, and the direction back to the previous point.</summary>
    private readonly record struct Edge(Vector2 Outer, Vector2 Inner, Vector2 Back, Colour32 Colour);

    /// <summary>A corner of the outline, on its outer and its inner side.</summary>
    private readonly record struct Joint(Vector2 Outer, Vector2 Inner, Colour32 Colour);

    /// <summary>Adds an outline, and returns the corners of its inner edge, or none for a single line.</summary>
    /// <param name="strokeExtrusion">The position of the outline relative to clockwise points: outside of them with 1,
    /// inside with 0.</param>
    public static Vector2[] PopulateStroke(
        Mesh mesh, IEnumerable<Vector2> points, IEnumerable<Colour32> col, float strokeExtrusion, float strokeWidth,
        Colour innerTint, Colour outerTint)
    {
        var edges = FindEdges([.. points], [.. col], strokeExtrusion, strokeWidth);
        var isVisible = strokeWidth > 0 && edges.Exists(static edge => edge.Colour.A > 0);
        if (edges.Count == 2)
        {
            if (isVisible)
            {
                mesh.AddQuad(
                    new(edges[0].Outer, Tint(edges[0].Colour, outerTint)),
                    new(edges[0].Inner, Tint(edges[0].Colour, innerTint)),
                    new(edges[1].Outer, Tint(edges[1].Colour, outerTint)),
                    new(edges[1].Inner, Tint(edges[1].Colour, innerTint)));
            }

            return [];
        }

        Joint[] joints = [.. edges.Select((edge, i) => Join(edge, edges[(i + 1) % edges.Count]))];
        if (isVisible)
            AddBand(mesh, joints, innerTint, outerTint);
        return [.. joints.Select(static joint => joint.Inner)];
    }

    /// <summary>Adds a filled polygon, which may be concave. Needs a colour for each point.</summary>
    public static void PopulateEarCut(Mesh mesh, IEnumerable<Vector2> points, IEnumerable<Colour32> col)
    {
        Vector2[] corners = [.. points];
        List<int> triangles = [];
        Tessellate.EarCut(corners, triangles);
        var first = mesh.Vertices.Count;
        foreach (var (corner, colour) in corners.Zip(col))
            mesh.Add(new(corner, colour));
        mesh.Triangles.AddRange(triangles.Select(corner => first + corner));
    }

    /// <summary>Adds a filled polygon whose points are all visible from the first one.</summary>
    public static void PopulateTriangleFan(Mesh mesh, IEnumerable<Vector2> points, IEnumerable<Colour32> col)
    {
        var first = mesh.Vertices.Count;
        foreach (var (point, colour) in points.Zip(col))
        {
            if (mesh.Add(new(point, colour)) is var added && added >= first + 2)
                mesh.AddTriangle(first, added - 1, added);
        }
    }

    /// <summary>Returns the intersection of two lines, each given by a point and a direction. If they are nearly
    /// parallel, returns the second point.</summary>
    public static Vector2 Intersect(Vector2 p1, Vector2 r1, Vector2 p2, Vector2 r2)
    {
        var crossProduct = Vector2.Cross(r1, r2);
        return MathF.Abs(crossProduct) < 0.001f ? p2 : p1 + r1 * (Vector2.Cross(p2 - p1, r2) / crossProduct);
    }

    private static List<Edge> FindEdges(Vector2[] points, Colour32[] colours, float extrusion, float width)
    {
        List<Edge> edges = [];
        for (var i = 0; i < points.Length && i < colours.Length; i++)
        {
            var point = points[i];
            var back = points[i == 0 ? ^1 : i - 1] - point;
            if (back.LengthSquared() <= MinSquaredLength)
                continue;
            var outwards = new Vector2(back.Y, -back.X) / back.Length() * width;
            edges.Add(new(point + outwards * extrusion, point + outwards * (extrusion - 1), back, colours[i]));
        }

        return edges;
    }

    /// <summary>Returns the corner between two edges, where their outer and their inner lines intersect. If the outline
    /// goes straight on, that is the end of the first edge.</summary>
    private static Joint Join(Edge edge, Edge next) => Direction(edge.Back) == Direction(next.Back)
        ? new(edge.Outer, edge.Inner, edge.Colour)
        : new(
            Intersect(edge.Outer, edge.Back, next.Outer, next.Back),
            Intersect(edge.Inner, edge.Back, next.Inner, next.Back), edge.Colour);

    private static Vector2 Direction(Vector2 vector) =>
        vector.Length() > MinLength ? vector / vector.Length() : default;

    private static void AddBand(Mesh mesh, Joint[] joints, Colour innerTint, Colour outerTint)
    {
        var first = mesh.Vertices.Count;
        foreach (var joint in joints)
        {
            mesh.Add(new(joint.Outer, Tint(joint.Colour, outerTint)));
            mesh.Add(new(joint.Inner, Tint(joint.Colour, innerTint)));
        }

        for (var i = 0; i < joints.Length; i++)
        {
            var current = first + 2 * i;
            var previous = first + 2 * (i == 0 ? joints.Length - 1 : i - 1);
            mesh.AddTriangle(current, previous, current + 1);
            mesh.AddTriangle(current + 1, previous, previous + 1);
        }
    }

    private static Colour32 Tint(Colour32 colour, Colour tint) => (Colour32)((Colour)colour).Multiply(tint);
}
