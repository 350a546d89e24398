/*
 * Checks the geometry of strokes, polygons and curves, first through the static functions and then
 * through the components that use the stage. The static tests append to one mesh per test, which
 * they inspect for vertices and triangle indices. The component tests show a stroke or polygon and
 * read its Mesh, which has to reflect a property that was just set even without a step of the
 * host.
 */
using Tamsil.Graphics;
using Path = Tamsil.Graphics.Path;

namespace Spare.Tests;

public sealed class PathTests : StageTest
{
    private static readonly Colour32 Blue = new(0, 0, 200);
    private static readonly Vector2[] Square = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    private static readonly Vector2[] Hexagon = [new(0, 0), new(0, 2), new(1, 2), new(1, 1), new(2, 1), new(2, 0)];

    private readonly Mesh _mesh = new();

    /// <summary>
    /// Extrusion is the share of the width that lies outside the outline. With 0.5 and a width of
    /// 2, one unit goes out to -1 and one goes in to 1; with 0 the stroke stays inside.
    /// </summary>
    [Theory]
    [InlineData(1, 2, -2, 0)]
    [InlineData(0.5f, 2, -1, 1)]
    [InlineData(0, 0.2f, 0, 0.2f)]
    public void ExtrudesAClockwiseOutlineOutwards(float extrusion, float width, float outer, float inner)
    {
        var inside = Stroke(Square, extrusion, width);

        Assert.Equal(SquareAt(inner), Rounded(inside));
        // Outer and inner vertices alternate, so the even ones form the outer outline.
        Assert.Equal(
            SquareAt(outer), Rounded(_mesh.Vertices.Where((_, i) => i % 2 == 0).Select(v => v.Position.AsVector2())));
        // Four sides of two triangles each, with three indices per triangle.
        Assert.Equal(8 * 3, _mesh.Triangles.Count);
    }

    /// <summary>
    /// Dividing a curve further cannot bring its error below zero, so the splitting needs a limit
    /// of its own.
    /// </summary>
    [Fact]
    public void SplittingACurveEndsWithAZeroThreshold() =>
        Assert.InRange(new BezierPathUI { SplitThreshold = 0 }.SplitCurve().Count(), 3, 1000);

    [Fact]
    public void DrawsASingleLineAsOneQuad()
    {
        // The repeated point adds no segment, and a line has no inside to return.
        Assert.Empty(Stroke([new(0, 0), new(5, 0), new(5, 0)], 0.5f, 1));
        Assert.Equal((4, 6), (_mesh.Vertices.Count, _mesh.Triangles.Count));
    }

    [Fact]
    public void AnInvisibleStrokeIsNotDrawn()
    {
        // A stroke without width or opacity returns the outline unchanged, so a fill can still use
        // all of it. Fewer than two distinct points leave nothing.
        Assert.Equal(Square, Stroke(Square, 1, 0));
        Assert.Equal(Square, Stroke(Square, 1, 1, new Colour32()));
        Assert.Empty(Stroke([], 1, 1));
        Assert.Empty(Stroke([new(3, 3), new(3, 3)], 1, 1));
        Assert.Empty(_mesh.Vertices);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TriangulatesAConcavePolygon(bool counterClockwise)
    {
        Path.PopulateEarCut(_mesh, counterClockwise ? Hexagon.Reverse() : Hexagon, Enumerable.Repeat(Blue, 6));

        // Six corners give 6 - 2 = 4 triangles. The L shape covers 2 * 2 - 1 = 3, in either
        // winding.
        Assert.Equal(4, _mesh.Triangles.Count / 3);
        Assert.Equal(3, Area(), 5);
    }

    [Fact]
    public void TriangulatingASelfIntersectingPolygonEnds()
    {
        List<int> triangles = [];
        // No proper triangulation exists for crossing edges. The call has to return all the same,
        // with at most 5 - 2 = 3 triangles.
        Tessellate.EarCut([new(0, 0), new(2, 2), new(2, 0), new(0, 2), new(1, 5)], triangles);
        Assert.True(triangles.Count <= 9);
    }

    [Fact]
    public void ATriangleFanStartsAtItsFirstVertex()
    {
        // A vertex already in the mesh shifts the indices of the fan by one. The five surplus
        // colours are ignored.
        _mesh.Add(default);
        Path.PopulateTriangleFan(_mesh, Hexagon.Take(4), Enumerable.Repeat(Blue, 9));
        Assert.Equal([1, 2, 3, 1, 3, 4], _mesh.Triangles);
    }

    [Fact]
    public void SamplesACurveByItsCurvature()
    {
        // Even a straight curve gets a sample between its ends.
        Assert.Equal(3, BezierPath.CreateCubicSegments(new(0, 0), new(10, 0), new(20, 0), new(30, 0), 0.5f).Count());
        Vector2[] arc = [new(0, 0), new(0, 55), new(45, 100), new(100, 100)];
        var samples = BezierPath.CreateCubicSegments(arc[0], arc[1], arc[2], arc[3], 0.5f)
            .Select(s => s.AsVector2()).ToArray();

        Assert.Equal((arc[0], arc[3]), (samples[0], samples[^1]));
        Assert.InRange(samples.Length, 5, 33);
        for (var t = 0f; t <= 1; t += 0.01f)
        {
            var place = BezierPath.Cubic(t, arc[0], arc[1], arc[2], arc[3]);
            // Neighbouring samples form the pieces of the polyline. The curve may stray from the
            // nearest one by the tolerance of 0.5, plus a little for rounding.
            var away = samples.Zip(samples.Skip(1))
                .Min(piece => BezierPath.DistanceLineToPoint(piece.First, piece.Second, place));
            Assert.True(away < 0.6f);
        }
    }

    [Fact]
    public void RepeatsTheBrushAlongAStroke()
    {
        BezierPathUI stroke = new()
        {
            Points = [new(0, 0), new(10, 0), new(20, 0), new(30, 0), new(50, 0), new(60, 0), new(99, 99)],
            StrokeThickness = 4, BeginTint = Colour.Black, EndTint = Colour.White,
            StrokeBrush = new(new(32, 16), new(8, 0, 8, 8)), BrushRegion = new(0, 0.5f),
        };
        Show(new SceneObject("Stroke") { At(0, 0, 100, 100), stroke });
        var vertices = stroke.Mesh.Vertices;

        Assert.Equal(12, vertices.Count);
        Assert.Equal((new Colour32(0, 0, 0), new Colour32(255, 255, 255)), (vertices[0].Colour, vertices[^1].Colour));
        Assert.Equal((new(0, 2, 0), new(60, -2, 0)), (vertices[0].Position, vertices[^1].Position));
        // Half of the texture's height covers the stroke, which determines the length of a repetition.
        Assert.Equal(new Vector4(0.25f, 0, 0, 0), vertices[0].Uv0);
        // The sprite starts at 8 / 32 = 0.25. Half of its 8 rows cover the thickness of 4, so one
        // texture pixel is one unit, and 60 units advance by 60 / 32. Those 4 rows of 16 also give
        // the 0.25 across.
        Assert.Equal(new Vector4(0.25f + 60f / 32, 0.25f, 0, 0), vertices[^1].Uv0);
        stroke.Points = [new(0, 0)];
        Assert.Empty(stroke.Mesh.Vertices);
    }

    [Fact]
    public void APolygonFollowsItsRectangleAndRotation()
    {
        PathUI path = new()
        {
            Points = [new(0, 0, 0, 0), new(0, 0, 0, 1), new(0, 0, 0, 0), new(10, 0, 1, 1), new(0, 0, 1, 0)],
            TintPoint = [Colour.White, Colour.Black],
        };
        Show(new SceneObject("Path") { At(0, 0, 100, 50), path });
        Assert.Equal([new(0, -50), new(0, 0), new(110, 0), new(100, -50)], Positions(path));
        // The two tints repeat over the four remaining points, not over the five given.
        Assert.Equal([255, 0, 255, 0], path.Mesh.Vertices.Select(v => (int)v.Colour.R));

        path.PolygonXfm = PathUI.PolygonTransform.Identity with
        {
            Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 2),
        };
        // A quarter turn takes (x, y) to (-y, x), so (110, 0) becomes (0, 110).
        Assert.Equal([new(50, 0), new(0, 0), new(0, 110), new(50, 100)], Positions(path));
        path.FillTint = Colour.Clear;
        Assert.Empty(path.Mesh.Vertices);
    }

    [Fact]
    public void CropsAPictureToAWideShape()
    {
        PathUI path = new() { Image = new(new(10, 10)) };
        Show(new SceneObject("Path") { At(0, 0, 100, 50), path });

        // The shape is twice as wide as high, so the square picture keeps its width and the middle
        // half of its height.
        Assert.Equal(
            [new(0, 0.25f), new(0, 0.75f), new(1, 0.75f), new(1, 0.25f)],
            path.Mesh.Vertices.Select(v => v.Uv0.AsVector2()));
    }

    private static Vector2[] SquareAt(float edge) =>
        [new(edge, edge), new(edge, 1 - edge), new(1 - edge, 1 - edge), new(1 - edge, edge)];

    private Vector2[] Stroke(Vector2[] points, float extrusion, float width, Colour32? colour = null) =>
        Path.PopulateStroke(
            _mesh, points, points.Select(_ => colour ?? Blue), extrusion, width, Colour.White, Colour.White);

    private static IEnumerable<Vector2> Positions(PathUI path) =>
        Rounded(path.Mesh.Vertices.Select(v => v.Position.AsVector2()));

    /// <summary>
    /// Adding 0f turns a negative zero into a plain one.
    /// </summary>
    private static IEnumerable<Vector2> Rounded(IEnumerable<Vector2> places) =>
        places.Select(p => new Vector2(MathF.Round(p.X, 3) + 0f, MathF.Round(p.Y, 3) + 0f));

    private float Area() => _mesh.Triangles.Chunk(3).Sum(t =>
    {
        var corners = t.Select(i => _mesh.Vertices[i].Position.AsVector2()).ToArray();
        // The absolute value makes the sum independent of the winding.
        return MathF.Abs(Vector2.Cross(corners[1] - corners[0], corners[2] - corners[0])) / 2;
    });
}
