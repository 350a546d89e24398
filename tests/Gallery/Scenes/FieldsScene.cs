/*
 * Shows how a few distance fields can draw many shapes, sizes and effects. Two outlines are turned
 * into fields once, and the SdfShape objects combine a field with corners, edges, glow or shadow.
 * Shown then places a shape at a given size, with a colour and perhaps a picture. Several images
 * share one shape object, so a change to plain, raised or love alters each image that uses it.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Shapes from distance fields, with fixed corners, soft edges, glow, shadow and pictures.</summary>
public static class FieldsScene
{
    /// <summary>
    /// Starts at the left middle and draws two half circles of radius 50, which fill the 100 by 100
    /// box exactly.
    /// </summary>
    private static readonly OutlineShape Circle = new("M0 50a50 50 0 1 0 100 0a50 50 0 1 0 -100 0z", 100, 100);
    private static readonly OutlineShape Heart = new(
        "M50 95C20 70 0 52 0 30C0 13 12 5 26 5C37 5 45 11 50 20C55 11 63 5 74 5C88 5 100 13 100 30C100 52 80 70 50 95z",
        100, 100);

    public static SceneObject Build()
    {
        // The circle serves as the source of rounded corners: cut in nine, its quarters become the
        // corners and the rest stretches. The heart is made without hasCorners and is scaled as a
        // whole.
        var (corners, heart) = (DistanceField.Create(Circle, hasCorners: true), DistanceField.Create(Heart, 64));
        Sprite sun = new(ImagesScene.Sun());
        // The two differ in radius and in shadow: plain leaves the shadow at its default, while
        // raised has a soft one in 0.3 ink, moved by -6.
        SdfShape plain = Rounded(corners, 12), raised = Rounded(corners, 20, new(0, 16, Ink(0.3f)), new(0, -6));
        SdfShape glowing = new()
        {
            Sdf = corners, StretchBehavior = GraphicLayoutMode.NineSlice, CornerRadius = 24,
            InnerGlowEdge = new(-8, 24, Colour.White.WithAlpha(0.8f)),
        };
        // Has the same field and radius as the glowing shape, so the difference on the page comes
        // from FrameEdge alone.
        SdfShape soft = new()
        {
            Sdf = corners, StretchBehavior = GraphicLayoutMode.NineSlice, CornerRadius = 24,
            FrameEdge = new(0, 24, default),
        };
        // Sets no stretch behaviour or corner radius, unlike the others. It is used at 40, 100 and
        // 220 units to show that one field serves all three sizes.
        SdfShape love = new()
        {
            Sdf = heart, DropShadowEdge = new(4, 12, Ink(0.4f)), ShadowOffset = new(4, -6),
            InnerGlowEdge = new(-2, 16, Colour.White.WithAlpha(0.6f)),
        };
        return new SceneObject("Fields")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("The field, and corners that keep their size", "Caption 1", 20, 20, width: 372),
            new SceneObject("Field") { At(20, 44, 48, 48), new Image { Sprite = corners } },
            Shown(84, 44, 48, 48, plain), Shown(148, 44, 120, 48, plain), Shown(284, 44, 108, 90, plain),
            Text("A shadow, a glow inside, a soft edge", "Caption 1", 20, 150, width: 372),
            Shown(20, 178, 108, 80, raised, Colour.White), Shown(152, 178, 108, 80, glowing),
            Shown(284, 178, 108, 80, soft),
            Text("Pictures: stretched, fitting, covering", "Caption 1", 20, 280, width: 372),
            Shown(20, 308, 108, 60, raised, Colour.White, sun),
            Shown(152, 308, 108, 60, plain, Colour.White, sun, GraphicLayoutMode.Fit),
            Shown(284, 308, 108, 60, raised, Colour.White, sun, GraphicLayoutMode.Cover),
            Text("Any shape at any size, and a picture without one", "Caption 1", 20, 396, width: 372),
            Shown(20, 420, 40, 40, love, Theme.Colour("a-chord")),
            Shown(60, 420, 220, 220, love, Theme.Colour("a-chord")),
            Shown(292, 430, 100, 100, love, Colour.White, sun), Shown(308, 560, 60, 60, null, Colour.White, sun),
        };
    }

    /// <summary>
    /// Shadows take the text colour from the theme, and only their opacity is chosen here.
    /// </summary>
    private static Colour Ink(float alpha) => Theme.Colour("text-primary").WithAlpha(alpha);

    /// <summary>
    /// Leaving out the shadow and offset gives a default falloff and a zero offset, as plain does.
    /// </summary>
    private static SdfShape Rounded(
        Sprite corners, int radius, Falloff shadow = default, Vector2 offset = default) => new()
        {
            Sdf = corners, StretchBehavior = GraphicLayoutMode.NineSlice, CornerRadius = radius,
            DropShadowEdge = shadow, ShadowOffset = offset,
        };

    /// <summary>
    /// Without a colour the image is "blue/400". The shape may be null, as in the last call of
    /// Build, which shows the picture with no field to cut it.
    /// </summary>
    private static SceneObject Shown(
        float x, float y, float width, float height, SdfShape? shape, Colour? colour = null, Sprite? picture = null,
        GraphicLayoutMode mode = default) => new("Image")
    {
        At(x, y, width, height),
        new SdfImage
        {
            Shape = shape, Colour = colour ?? Theme.Colour("blue/400"), Image = picture,
            ImageStretchingBehavior = mode,
        },
    };
}
