/*
 * Compares partial redraws with complete ones on randomly built scenes. A seed determines the
 * objects and the changes made to them. After each round of changes, the test takes a picture of
 * the partly redrawn surface, drops what the renderer has kept, draws again and counts the pixels
 * that differ. CreateObject fills the list of objects from which Change picks its targets. A
 * separate test covers a child that becomes active below an inactive parent.
 */
using SkiaSharp;

namespace Engine.Tests.Drawing;

/// <summary>Only changed areas are drawn again. The result has to equal a complete redraw.</summary>
public sealed class PartialRedrawTests : StageTest
{
    private const int Steps = 60;

    /// <summary>
    /// Holds the objects at every depth, children before their parent. Destroyed ones stay in the
    /// list, so users have to check whether they still exist.
    /// </summary>
    private readonly List<SceneObject> _objects = [];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(5)]
    [InlineData(6)]
    public void APartialRedrawEqualsAFullOne(int seed)
    {
        // The seed makes a failure repeatable. This depends on the order of the calls to random:
        // one more call anywhere changes the scenes and changes that follow for the same seed.
        Random random = new(seed);
        Show(Enumerable.Range(0, 5).Select(_ => CreateObject(random, 3)).ToArray());
        SceneObject blur = new("Blur")
        {
            At(60, 150, 250, 300), new BackdropBlur { Radius = 4, Tint = new(1, 0.7f, 0.7f) },
        };
        Page.Add(blur);
        // Places the blur between the random objects, so that it has some below it, whose changes
        // it has to pick up, and some above it. It is not in _objects, so Change never picks it.
        blur.Index = 2;
        List<string> changes = [];
        for (var step = 0; step < Steps; step++)
        {
            changes.Clear();
            // Makes one to three changes, since the loop also runs for 0. Several changes in the
            // same frame test how their areas are combined.
            for (var i = random.Next(3); i >= 0; i--)
                changes.Add(Change(random));
            // Resized and rotated graphics are redrawn sharply one frame later.
            Host.Step(2);
            using var partly = Picture();
            // Without this, the second picture would reuse the same kept content, and an error in
            // it would appear in both and go unnoticed.
            InvalidateCaches();
            Host.Step();
            using var whole = Picture();
            var different = Difference(partly, whole);
            Assert.True(different < 150, $"Step {step}, {string.Join(", ", changes)}: {different} pixels");
        }
    }

    [Fact]
    public void DrawsAChildActivatedWhileItsParentWasInactive()
    {
        SceneObject card = new("Card") { At(0, 0, 50, 50), new Image() };
        SceneObject page = new("Page") { RectNode.Fill(), new SceneObject("List") { RectNode.Fill(), card } };
        // The card is inactive before the first frame, so the renderer has not drawn it when its
        // parent is switched off and on.
        card.Active = false;
        Show(page);
        page.Active = false;
        card.Active = true;
        Host.Step();
        page.Active = true;
        Host.Step();
        // The card is found at its place only if the renderer learnt of the activation that
        // happened while the page was inactive.
        Assert.Equal(card, Host.Stage.Renderer.HitTest(FromTopLeft(20, 20))?.Object);
    }

    /// <summary>
    /// Builds an object with a random graphic and as many children as the depth says. Each child
    /// gets a smaller depth, so the recursion ends at 0. Depth 3 gives 3 children of depth 0 to 2,
    /// and thus at most 1 + 3 * 5 = 16 objects.
    /// </summary>
    private SceneObject CreateObject(Random random, int depth)
    {
        SceneObject made = new($"{_objects.Count}")
        {
            At(random.Next(-20, 300), random.Next(-20, 600), random.Next(10, 200), random.Next(10, 200)),
            CreateGraphic(random),
        };
        // The factors of 0 or 1 give masks with and without round corners (0 or 12) and with hard
        // or soft edges (0 or 6).
        if (random.Next(4) == 0)
            made.Add(new Mask { Radius = random.Next(2) * 12, Softness = new(random.Next(2) * 6) });
        if (random.Next(4) == 0)
            made.Add(new Group { Alpha = 0.5f });
        if (random.Next(5) == 0)
            made.IsCachedLayer = true;
        for (var i = 0; i < depth; i++)
            made.Add(CreateObject(random, random.Next(depth)));
        _objects.Add(made);
        return made;
    }

    /// <summary>
    /// Picks one of six kinds of graphic with equal chance. Change relies on every object having
    /// one.
    /// </summary>
    private static Graphic CreateGraphic(Random random)
    {
        var colour = Colour.FromHsv(random.NextSingle(), 0.7f, 0.9f);
        return random.Next(6) switch
        {
            0 => new TextLabel { Text = $"Text {random.Next(100)}", Colour = colour },
            1 => new RoundedImage
            {
                Colour = colour, Radius = 12,
                Shadow = new(new Elevation.Layer(3, 8, 20, 0, Colour.Black.WithAlpha(0.4f))),
            },
            2 => new RoundedImage { Gradient = new(colour, Colour.White, random.Next(360)), Border = 3 },
            3 => new Ring { Colour = colour, Thickness = 5, Amount = 0.7f },
            4 => new Line
            {
                Colour = colour, Thickness = 9, IsSmooth = true, DotSpacing = random.Next(2) * 14,
                Points = [.. Enumerable.Range(0, 4).Select(i => new Vector2(i * 40, random.Next(-20, 120)))],
            },
            _ => new Image { Colour = colour },
        };
    }

    /// <summary>
    /// Applies one random change to a random object and returns its description for the failure
    /// message. Positions are changed twice as often as the rest, since two of the 13 kinds do so.
    /// </summary>
    private string Change(Random random)
    {
        var target = _objects[random.Next(_objects.Count)];
        if (!target.Exists)
            return "nothing";
        var kind = random.Next(13);
        switch (kind)
        {
            case 0 or 1:
                // The added half moves horizontal edges between two pixels, where smoothed edges
                // have to match as well.
                target.Rect.Position += new Vector2(random.Next(-30, 30), random.Next(-30, 30) + 0.5f);
                break;
            case 2:
                target.Rect.Size = new(random.Next(200), random.Next(200));
                break;
            case 3:
                target.Rect.Rotation = random.Next(360);
                break;
            case 4:
                // Gives -1.33, -0.67, 0, 0.67 or 1.33, so objects are also mirrored or flattened
                // to nothing.
                target.Rect.Scale = new(random.Next(-2, 3) / 1.5f, 1);
                break;
            case 5:
                target.Active = !target.Active;
                break;
            case 6:
                target.MoveToFront();
                break;
            case 7:
                target.Get<Graphic>()!.Colour = Colour.FromHsv(random.NextSingle(), 1, 1);
                break;
            case 8:
                target.GetOrAdd<Group>().Alpha = random.NextSingle();
                break;
            case 9:
                target.IsCachedLayer = !target.IsCachedLayer;
                break;
            case 10:
                target.GetOrAdd<Mask>().Enabled ^= true;
                break;
            case 11:
                target.Get<Graphic>()!.Enabled ^= true;
                break;
            default:
                // Destroys one time in four, as the scene would otherwise soon be empty. Else it
                // moves a nested object to the page without changing where it appears.
                if (random.Next(4) == 0)
                    target.Destroy();
                else if (target.Parent is { } parent && parent != Page)
                    target.SetParent(Page, keepWorldTransform: true);
                break;
        }

        return $"{kind} of {target.Path}";
    }

    private void InvalidateCaches()
    {
        Host.Stage.Renderer.InvalidateAll();
        foreach (var kept in _objects.Where(o => o.IsCachedLayer))
            (kept.IsCachedLayer, kept.IsCachedLayer) = (false, true);
    }

    /// <summary>
    /// Copies the surface, because the next frame draws over it. The caller has to dispose of the
    /// copy.
    /// </summary>
    private SKBitmap Picture()
    {
        var surface = Host.Stage.Surface;
        SKBitmap copy = new(surface.Width, surface.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        surface.SkiaSurface.ReadPixels(copy.Info, copy.GetPixels(), copy.RowBytes, 0, 0);
        return copy;
    }

    /// <summary>Counts the different pixels. Slightly different edges are tolerated.</summary>
    private static int Difference(SKBitmap one, SKBitmap other)
    {
        ReadOnlySpan<byte> a = one.GetPixelSpan(), b = other.GetPixelSpan();
        var count = 0;
        for (var i = 0; i < a.Length; i += 4)
        {
            // Adds up the differences of three colour bytes and leaves out the fourth, alpha.
            // Three differences of 20 make 60 and are tolerated, while 61 counts as a different
            // pixel.
            if (Math.Abs(a[i] - b[i]) + Math.Abs(a[i + 1] - b[i + 1]) + Math.Abs(a[i + 2] - b[i + 2]) > 60)
                count++;
        }

        return count;
    }
}
