/*
 * Lays one grid of vertices over an image's body and shadow, so that a single mesh carries the
 * texture coordinates of shape, picture and shadow. Fill merges the cuts of these three layers,
 * looks up each layer at every grid point, then adds two triangles per cell worth drawing. Vertex
 * indices count from zero, so the mesh has to be empty at the start.
 */
namespace Engine;

/// <summary>Creates the triangles of an image: a grid along the cuts of its shape, its picture and its
/// shadow.</summary>
internal static class SdfMeshBuilder
{
    /// <summary>Cells of the grid that are narrower or lower than this, in units, are left out.</summary>
    private const float MinCellSize = 0.1f;

    public static void Fill(Mesh mesh, SdfImage image)
    {
        var shape = image.Shape;
        var picture = image.Image;
        var radius = image.CornerRadius;
        var min = image.Rect.Min;
        var max = image.Rect.Max;
        // At least two corners long, so that nine-slice cuts don't cross: an image 10 wide with
        // radius 8 is laid out 16 wide, starting at its minimum.
        var size = Vector2.Max(max - min, new(2 * radius));
        var cuts = SpriteCuts.GenerateCuts(
            image.ShapeStretching, shape?.Sdf, min, size, radius, shape?.ExtentRelativeToWidth ?? 0);
        var pictureCuts = SpriteCuts.GenerateCuts(image.ImageStretchingBehavior, picture, min, size, radius, 0);
        var offset = image.ShadowOffset;
        var shadowCuts = cuts.MovedBy(offset);
        // The width of the whole field in units: 64 pixels of 0.5 units give 32.
        var scale = shape is null ? 1 : cuts.Scale * shape.Sdf.Part.Width;

        var body = new Bounds(min, max).Grown(shape?.FrameEdge.Extent ?? 0);
        var shadow = new Bounds(min + offset, max + offset).Grown(shape?.DropShadowEdge.Extent ?? 0);
        var visibleMin = Vector2.Min(body.Min, shadow.Min);
        var visibleMax = Vector2.Max(body.Max, shadow.Max);
        var columns = MergeCuts(cuts.Horizontal, pictureCuts.Horizontal, shadowCuts.Horizontal);
        var rows = MergeCuts(cuts.Vertical, pictureCuts.Vertical, shadowCuts.Vertical);
        foreach (var y in rows)
        {
            foreach (var x in columns)
            {
                // Outlying cuts are pulled to the visible edge before the lookups, so the textures
                // are cut off there, not squeezed. Cells that collapse are skipped below.
                var position = Vector2.Max(visibleMin, Vector2.Min(visibleMax, new(x, y)));
                var pictureUv = pictureCuts.UvAt(position, picture);
                var shapeUv = cuts.UvAt(position, shape?.Sdf);
                var shadowUv = shadowCuts.UvAt(position, shape?.Sdf);
                mesh.Add(new(new Vector3(position, 0), (Colour32)image.Colour, new(pictureUv, scale, 1 / scale))
                {
                    Uv1 = new(shapeUv.X, shapeUv.Y, shadowUv.X, shadowUv.Y),
                });
            }
        }

        for (var row = 1; row < rows.Length; row++)
        {
            for (var column = 1; column < columns.Length; column++)
            {
                // Vertices are stored row by row: with 4 columns, the first cell has its opposite
                // corners at 5 and 0.
                var last = row * columns.Length + column;
                var first = last - columns.Length - 1;
                Bounds cell = new(PositionOf(first), PositionOf(last));
                var isWide = cell.Max.X - cell.Min.X > MinCellSize && cell.Max.Y - cell.Min.Y > MinCellSize;
                if (!isWide || !cell.Touches(body) && !cell.Touches(shadow))
                    continue;
                mesh.AddTriangle(first, first + 1, last - 1);
                mesh.AddTriangle(first + 1, last - 1, last);
            }
        }

        Vector2 PositionOf(int vertex) => new(mesh.Vertices[vertex].Position.X, mesh.Vertices[vertex].Position.Y);
    }

    private static float[] MergeCuts(params IEnumerable<Slice[]> cuts) =>
        [.. cuts.SelectMany(static c => c).Select(static c => c.Coordinate).Distinct().Order()];

    private readonly record struct Bounds(Vector2 Min, Vector2 Max)
    {
        /// <summary>
        /// Half goes to each side: 4 moves every edge by 2.
        /// </summary>
        public Bounds Grown(float by) => new(Min - new Vector2(by / 2), Max + new Vector2(by / 2));

        /// <summary>
        /// Sharing only an edge doesn't count.
        /// </summary>
        public bool Touches(Bounds other) =>
            Min.X < other.Max.X && other.Min.X < Max.X && Min.Y < other.Max.Y && other.Min.Y < Max.Y;
    }
}
