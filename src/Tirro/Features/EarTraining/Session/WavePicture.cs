using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Builds pictures with sound waves around an icon or a button.</summary>
internal static class WavePicture
{
    public const float Height = 188;

    private const float LowHeight = 100;
    private const float DiscSize = 76;
    private const float BackgroundAlpha = 0.14f;
    private const float WaveAlpha = 0.5f;
    private const float WaveDistance = 34;
    private const float FirstRingScale = 1.6f;

    /// <summary>Builds the picture for an explanation that has none: an ear with sound waves. If there is little text,
    /// it fills the remaining space.</summary>
    public static SceneObject Build(Colour colour, bool isAlone) => isAlone
        ? WithFadingWaves(BuildDisc("ear", colour, 1.5f * DiscSize), colour)
            .With(new LayoutElement { Preferred = new(-1, Height), Flexible = new(-1, 1) })
        : WithWaves(BuildDisc("ear", colour, DiscSize), colour)
            .With(new LayoutElement { Preferred = new(-1, Height) }).With(
                Responsive.HeightForPhoneLandscape(Height, LowHeight));

    /// <summary>Adds equal waves around an object. They fill the parent.</summary>
    public static SceneObject WithWaves(SceneObject content, Colour colour) =>
        BuildBackground(colour, Parts.Waves(WaveDistance, FirstRingScale, 8, WaveAlpha)).With(content);

    /// <summary>Adds waves around an object that fade outwards, for a picture as large as a page.</summary>
    public static SceneObject WithFadingWaves(SceneObject content, Colour colour)
    {
        const int waves = 9;
        return BuildBackground(colour, Enumerable.Range(0, waves).SelectMany(static wave =>
            Parts.Waves(WaveDistance, FirstRingScale + 0.5f + wave, 1, WaveAlpha * (1 - (float)wave / waves))))
            .With(content);
    }

    public static SceneObject BuildDisc(string icon, Colour colour, float size) => new("Disc")
    {
        Anchored.Middle(size, size), new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") },
        new SceneObject("Icon")
        {
            Anchored.Middle(0.53f * size, 0.53f * size), new Icon { Shape = Theme.Icon(icon), Colour = colour },
        },
    };

    private static SceneObject BuildBackground(Colour colour, IEnumerable<SceneObject> waves) => new("Picture")
    {
        new Mask { Radius = Cards.Radius },
        new RoundedImage { Radius = Cards.Radius, Colour = colour.WithAlpha(BackgroundAlpha) },
        new SceneObject("Waves") { Anchored.Middle(0, 0) }.With(waves),
    };
}
