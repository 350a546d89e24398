/*
 * Compares the ways a picture can fill a tile, using drawn landscapes instead of image files.
 * Build makes a day and a night sprite and shows the day in tiles that differ in shape, grey,
 * tint, softness and loading state. One tile gets its blurred placeholder later, when decoding is
 * done. Map combines both sprites into one picture whose slices change when they are clicked.
 */
using Orvo.UI.Utility;
using Orvo.UI.Visual;
using static Gallery.Parts;

namespace Gallery;

/// <summary>Pictures that fill their rectangles, their placeholders, and one with clickable slices.</summary>
public static class TilesScene
{
    /// <summary>
    /// Three points divide the picture into four slices, so the list of states in Map needs four
    /// entries.
    /// </summary>
    private static readonly int[] Slices = [90, 170, 250];

    public static SceneObject Build()
    {
        Sprite day = new(Landscape(0.08f)), night = new(Landscape(0.62f));
        // The day is encoded to a short hash of 5 by 3 components and decoded again, as for a
        // picture that is still loading. The result is a promise, not a sprite.
        var placeholder = BlurhashDecoderExtension.ToBlurredSprite(
            BlurhashEncoderExtension.Encode(day.Texture, 5, 3), 100, 100, 1);
        // Starts without a picture, like the tile labelled as nothing yet, and gets its sprite
        // when the promise is fulfilled.
        TileImage late = Tile(null);
        placeholder.Then(sprite => late.Sprite = sprite);
        return new SceneObject("Tiles")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("Wide, high, and the left part of it", "Caption 1", 20, 20, width: 372),
            Shown(20, 44, 200, 90, Tile(day)), Shown(232, 44, 60, 90, Tile(day)),
            Shown(304, 44, 88, 90, Tile(day, centring: 0)),
            Text("Grey, half grey, tinted, with a soft edge", "Caption 1", 20, 156, width: 372),
            Shown(20, 180, 84, 84, Tile(day, grey: 1)), Shown(116, 180, 84, 84, Tile(day, grey: 0.5f)),
            Shown(212, 180, 84, 84, Tile(day, colour: Theme.Colour("blue/300"))),
            Shown(308, 180, 84, 84, Tile(day, soft: 12)),
            Text("Nothing yet, its average colour, a placeholder, the picture", "Caption 1", 20, 286, width: 372),
            Shown(20, 310, 84, 84, Tile(null)),
            Shown(116, 310, 84, 84, Tile(null, colour: BlurhashDecoderExtension.ToAverageColor(
                BlurhashEncoderExtension.Encode(day.Texture, 5, 3)))),
            Shown(212, 310, 84, 84, late), Shown(308, 310, 84, 84, Tile(day)),
            Text("Click on a part of the day to make it night", "Caption 1", 20, 416, width: 372), Map(day, night),
        };
    }

    private static SceneObject Map(Sprite day, Sprite night)
    {
        // The second slice starts in the other state, so both pictures can be seen before the
        // first click.
        HorizontalImageMap map = new()
        {
            ImageMap1 = day, ImageMap2 = night, ImageMapSlicePoints = Slices, ImageMapSliceState = [0, 1, 0, 0],
            ImageMapTransitionDuration = 0.4f,
        };
        // Switches the clicked slice to the opposite state. The state is a number, so it is
        // compared with one half: 0 gives true, and 1 gives false.
        map.OnClick.Add(slice => map.SetSlice(slice, map.ImageMapSliceState[slice] < 0.5f));
        return Shown(20, 440, 372, 186, map);
    }

    /// <summary>
    /// The colour is nullable because a default value has to be a constant; null stands for white,
    /// which leaves the picture untinted. A soft tile gets no shadow.
    /// </summary>
    private static TileImage Tile(
        Sprite? sprite, float centring = 0.5f, float grey = 0, float soft = 0, Colour? colour = null) => new()
        {
            Sprite = sprite, HorizontalCentering = centring, Desaturate = grey, Softness = soft, Radius = 16,
            Colour = colour ?? Colour.White, Shadow = soft > 0 ? null : Theme.Elevation("1"),
        };

    private static SceneObject Shown(float x, float y, float width, float height, Graphic graphic) =>
        new(graphic.GetType().Name) { At(x, y, width, height), graphic };

    /// <summary>Draws hills below a sky with a sun, in shades of a few hues.</summary>
    internal static Texture Landscape(float hue, int width = 320, int height = 160)
    {
        // Stored row by row, so the pixel at x and y has the index y * width + x.
        var pixels = new Colour32[width * height];
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
            {
                // Both run from 0 to just below 1. The casts matter, as whole-number division
                // would give 0 for every pixel.
                var (across, up) = ((float)x / width, (float)y / height);
                // Two waves keep the hilltops between 0.13 and 0.47 of the height.
                var hill = 0.3f + 0.12f * MathF.Sin(across * 9) + 0.05f * MathF.Sin(across * 23);
                // Scaling across by the aspect ratio makes the sun round. At 320 by 160 it runs
                // from 0 to 2, so 1.45 lies at about 73% of the width.
                var isSun = Vector2.Distance(new(across * width / height, up), new(1.45f, 0.72f)) < 0.12f;
                // The hill is tested first and so would cover the sun, though the sun's lower edge
                // at 0.6 is above the highest hilltop.
                pixels[y * width + x] = (Colour32)(up < hill ? Colour.FromHsv(hue + 0.25f, 0.5f, 0.4f + up)
                    : isSun ? Colour.FromHsv(hue + 0.06f, 0.3f, 1)
                    : Colour.FromHsv(hue, 0.2f + up / 2, 1));
            }
        }

        Texture made = new(width, height);
        made.SetPixels(pixels);
        return made;
    }
}
