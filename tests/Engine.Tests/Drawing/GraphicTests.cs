/*
 * Checks how graphics are drawn through the stage's renderer: when they are redrawn, how one
 * object is rendered to a picture of its own, and what happens while one animates or throws. The
 * tests put objects on the stage with Show, run frames with Host.Step, and then read pixels or the
 * renderer's changed areas. Two private graphics serve as probes: one counts its draws and the
 * other fails in the middle of one.
 */
namespace Engine.Tests.Drawing;

public sealed class GraphicTests : StageTest
{
    private static readonly Colour Red = new(1, 0, 0);

    [Fact]
    public void ChangingASharedMaterialRedrawsItsGraphics()
    {
        Material shared = new();
        Striped first = new() { Material = shared }, second = new() { Material = shared.Copy() };
        Show(new("1") { At(0, 0, 20, 20), first }, new("2") { At(40, 0, 20, 20), second });
        // The count is taken after the first frames, so a later difference can only come from the
        // change of the material.
        var drawn = second.Drawn;

        shared.SetNumber("width", 3);
        Host.Step();

        // The copy was made before the number was set, so it has no width and falls back to 0.
        Assert.Equal((3f, 0f), (first.Width, second.Width));
        Assert.Equal(drawn, second.Drawn);
    }

    [Fact]
    public void RendersAnObjectAlone()
    {
        SceneObject card = new("Card")
        {
            At(300, 800, 200, 100), new RoundedImage { Colour = Red, Radius = 20 },
            new SceneObject("Dot") { At(90, 40, 20, 20), new Image { Colour = Colour.Black } },
        };
        Show(new SceneObject("Above") { RectNode.Fill(), new Group { Alpha = 0.5f }, card });

        // The card reaches past the right edge of the stage and lies below a half transparent
        // group, yet the picture has to show it whole and opaque. At scale 2, its 200 x 100 units
        // become 400 x 200 pixels.
        var picture = Host.Stage.Renderer.Render(card, 2);

        Assert.Equal((400, 200), (picture.Width, picture.Height));
        var pixels = picture.GetPixels();
        // The corner is cut off by the radius and stays transparent. In row 100, column 10 lies on
        // the card and column 200 in the dot, which covers columns 180 to 220.
        Assert.Equal(default, pixels[0]);
        Assert.Equal((Colour32)Red, pixels[100 * 400 + 10]);
        Assert.Equal((Colour32)Colour.Black, pixels[100 * 400 + 200]);
        Assert.Equal((Colour32)Colour.White, Host.Stage.Surface.Capture().GetPixels()[891 * 412]);
    }

    [Fact]
    public void AParticleBurstIsDrawnWhileItPlays()
    {
        ParticleBurst burst = new() { Colours = { Red }, Seconds = 1 };
        Show(new SceneObject("Burst") { At(0, 0, 400, 400), burst });
        burst.Play();
        Host.Step(20);
        Assert.NotEmpty(Host.Stage.Renderer.ChangedAreas);
        Assert.Contains((Colour32)Red, Host.Stage.Surface.Capture().GetPixels());

        // With the 20 frames before, this makes 80 frames of 1/60 s, which is longer than the
        // burst of one second.
        Host.Step(60);
        Assert.False(burst.IsPlaying);
        Assert.Empty(Host.Stage.Renderer.ChangedAreas);
        Assert.All(Host.Stage.Surface.Capture().GetPixels(), p => Assert.Equal((Colour32)Colour.White, p));
    }

    [Fact]
    public void AFailingGraphicDoesNotAffectOthers()
    {
        Show(
            new("Fails") { At(0, 0, 20, 20), new Failing() },
            new("Next") { At(40, 40, 20, 20), new Image { Colour = Red } });

        Assert.Equal((Colour32)Red, Host.ReadPixel(50, 50));
        Assert.Contains("halfway", Assert.Single(TakeExceptions()).Text, StringComparison.Ordinal);
    }

    private sealed class Striped : Graphic
    {
        public int Drawn { get; private set; }

        public float Width { get; private set; }

        protected internal override void Draw(in DrawArea area)
        {
            Drawn++;
            Width = Material?.GetNumber("width") ?? 0;
        }
    }

    private sealed class Failing : Graphic
    {
        protected internal override void Draw(in DrawArea area)
        {
            // The saved state and the shift are left behind on purpose: unless the renderer
            // restores the canvas, the next graphic is drawn 500 units away.
            area.Canvas.Save();
            area.Canvas.Translate(500, 500);
            throw new InvalidOperationException("Failed halfway.");
        }
    }
}
