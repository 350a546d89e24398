/*
 * Shows a triangle graphic to check when its mesh is rebuilt. Corner counts its Fill calls, and
 * the test compares that count and a few pixels before and after changing the colour and the
 * width.
 */
namespace Spare.Tests;

public sealed class MeshGraphicTests : StageTest
{
    private static readonly Colour Red = new(1, 0, 0);

    [Fact]
    public void CreatesTheMeshOnlyWhenInvalidated()
    {
        Corner corner = new();
        Show(new SceneObject("Corner") { At(10, 10, 40, 40), corner });
        Host.Stage.Surface.Background = Colour.Black;
        Host.Step(3);
        Assert.Equal(1, corner.FillCount);
        Assert.Equal((Colour32)Red, Host.ReadPixel(12, 48));
        Assert.Equal((Colour32)Colour.Black, Host.ReadPixel(48, 12));

        // Two changes before the same step cost one refill, not two.
        corner.Colour = new(0, 0, 1);
        corner.Rect.Width = 80;
        Host.Step();
        Assert.Equal(2, corner.FillCount);
        // This pixel was outside the old width, which ended at x = 50.
        Assert.Equal(new Colour32(0, 0, 255), Host.ReadPixel(70, 48));
        // Vertices are relative to the graphic's own rectangle, hence 80 and not the 90 seen on
        // screen.
        Assert.Equal(80, corner.Mesh.Vertices[1].Position.X);
    }

    /// <summary>Draws the triangle below the diagonal of its rectangle.</summary>
    private sealed class Corner : MeshGraphic
    {
        public Corner() => Colour = Red;

        public int FillCount { get; private set; }

        protected override void Fill(Mesh mesh)
        {
            FillCount++;
            var (min, max) = (Rect.Min, Rect.Max);
            mesh.Add(new(min, (Colour32)Colour));
            mesh.Add(new(new Vector2(max.X, min.Y), (Colour32)Colour));
            mesh.Add(new(new Vector2(min.X, max.Y), (Colour32)Colour));
            mesh.AddTriangle(0, 1, 2);
        }
    }
}
