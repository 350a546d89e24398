/*
 * Shows drawing effects side by side: a custom mesh, a blurred placeholder, a rendered copy, a
 * background blur and confetti. Build makes the objects that callbacks need first, then places
 * them in the tree. The sun picture goes through a full round trip, from pixels to a hash string
 * and back to a texture. The copy has no picture until its button renders the card.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Triangles, placeholders, background blur, confetti, and copies of other objects.</summary>
public static class EffectsScene
{
    public static SceneObject Build()
    {
        var burst = new ParticleBurst { Origin = new(0.5f, 0.35f), Spread = 120, Speed = 1600 };
        foreach (var colour in (string[])["a-chord", "c-chord", "e-chord", "d-chord", "yellow/300"])
            burst.Colours.Add(Theme.Colour(colour));
        var blur = new BackdropBlur { Radius = 8, Tint = new(0.8f, 0.85f, 1), IsHitTestVisible = false };
        var copy = new RawImage();
        var card = Card();
        var sun = ImagesScene.Sun();
        // The string alone is enough to make the placeholder, so it is both printed on the page
        // and decoded by Placeholder.
        var hash = BlurHash.Encode(sun.GetPixels(), sun.Width, sun.Height, 4, 4);
        return new SceneObject("Effects")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("Triangles in colours, on a texture", "Caption 1", 20, 20),
            new SceneObject("Fan") { At(20, 44, 116, 116), new Fan() },
            new SceneObject("Textured") { At(148, 44, 116, 116), new Fan { Picture = Stripes() } },
            Text("A picture, its hash, and what that says", "Caption 1", 20, 176),
            new SceneObject("Sun") { At(20, 200, 76, 76), new RawImage { Texture = sun } },
            Text(hash, "Caption 2", 108, 228, width: 200),
            new SceneObject("Hash") { At(316, 200, 76, 76), new RawImage { Texture = Placeholder(hash) } },
            card, new SceneObject("Copy") { At(212, 290, 180, 96), copy },
            Button("A picture of the card", 404, () => copy.Texture = Stage.Running.Renderer.Render(card)),
            Button("Hooray", 470, burst.Play),
            Text("What lies behind this window is blurred, and follows it.", "Body 2", 20, 560, width: 372),
            new SceneObject("Window") { At(120, 540, 180, 120), blur },
            new SceneObject("Paper") { RectNode.Fill(), burst },
        };
    }

    private static SceneObject Card() => new("Card")
    {
        At(20, 290, 180, 96), new RoundedImage { Radius = 20, Gradient = Theme.Gradient("vibrant-1") },
        Text("Copy me", "Title 1", 0, 34, "white/default", 180, HorizontalAlignment.Center),
    };

    private static Texture Placeholder(string hash)
    {
        // Half the 76 units at which it is shown; a blurred picture loses little by being
        // stretched.
        const int size = 38;
        Texture made = new(size, size);
        made.SetPixels([.. BlurHash.Decode(hash, size, size).Select(c => (Colour32)c)]);
        return made;
    }

    private static Texture Stripes()
    {
        // Repeat is required, as Fan's texture coordinates run far outside 0 to 1. The eight
        // pixels, four light and four dark, make one pair of stripes.
        Texture made = new(8, 1) { Wrap = TextureWrap.Repeat };
        Colour32 light = new(255, 255, 255), dark = new(170, 170, 190);
        made.SetPixels([light, light, light, light, dark, dark, dark, dark]);
        return made;
    }

    /// <summary>
    /// Draws a star with seven tips as a fan of 14 triangles round a centre point, scaled to the
    /// rect.
    /// </summary>
    private sealed class Fan : MeshGraphic
    {
        public Texture? Picture { get; init; }

        protected override Texture? MainTexture => Picture;

        protected override void Fill(Mesh mesh)
        {
            const int points = 7;
            var middle = (Rect.Min + Rect.Max) / 2;
            // Add returns the index of the centre, and the rim points added in the loop follow it
            // directly. The triangle indices depend on that.
            var first = mesh.Add(new(middle, new(255, 255, 255), new(0.5f)));
            for (var i = 0; i < points * 2; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
                // Sine is used for x, so point 0 is straight up. Even points reach the edge at 0.5
                // and odd ones stop at 0.3, which makes the tips.
                var way = new Vector2(sin, cos) * (i % 2 == 0 ? 0.5f : 0.3f);
                // The cast comes first so that the division isn't done in integers; the hue then
                // runs from 0 to 13/14.
                var colour = (Colour32)Colour.FromHsv((float)i / points / 2, 0.7f, 1);
                // Multiplying by 8 lets the coordinates reach from about -3.5 to 4.5, so the
                // stripes repeat some eight times across the star.
                mesh.Add(new(middle + way * Rect.Size, colour, new Vector2(0.5f) + way * 8));
                // The remainder closes the star: at i = 13 the second rim point is number 0 again.
                // Earlier triangles name a point that the next pass adds.
                mesh.AddTriangle(first, first + 1 + i, first + 1 + (i + 1) % (points * 2));
            }
        }
    }
}
