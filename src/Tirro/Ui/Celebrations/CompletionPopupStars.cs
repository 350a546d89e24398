namespace Tirro.UI;

/// <summary>Stars around an achievement. Each time a random selection twinkles.</summary>
internal sealed class CompletionPopupStars : Behaviour
{
    /// <summary>The minimum number of visible stars.</summary>
    private const int MinStars = 3;

    private static readonly StarConfig[] StarConfigs =
        [new(1.15f, 0.12f, 0.2f, 0.5f, 0.9f), new(1.05f, 0.1f, 0.7f, 0.7f, 0.6f)];

    private readonly List<RectNode> _stars;

    private CompletionPopupStars(IEnumerable<(float X, float Y, float Size)> positions) => _stars =
    [
        .. positions.Select(static star => new RectNode
        {
            Anchor = new(0.5f, 1), Position = new(star.X, star.Y), SizeDelta = new(star.Size),
            // Stars farther from the middle are turned further.
            Rotation = star.X / 8,
        }),
    ];

    /// <summary>Builds stars beside a medal that rises above a card.</summary>
    public static SceneObject BuildBesideMedal() =>
        Build((-103, -38, 31), (108, -28, 23), (100, 44, 27), (-140, -68, 16), (140, -64, 15), (-98, 36, 15));

    /// <summary>Builds stars at some positions, from the middle of the upper edge.</summary>
    public static SceneObject Build(params IEnumerable<(float X, float Y, float Size)> positions)
    {
        CompletionPopupStars twinkling = new(positions);
        return new SceneObject("Stars") { RectNode.Fill(), new LayoutElement { Ignored = true }, twinkling }
            .With(twinkling._stars.Select(static rect =>
                Parts.Icon("star-filled", rect, "accent1").With(new StarTwinkling())));
    }

    protected override void StartStep()
    {
        var random = Stage.Running.Random;
        var hidden = _stars.Count - random.NextInt(Math.Min(MinStars, _stars.Count), _stars.Count + 1);
        foreach (var star in _stars.OrderBy(_ => random.NextFraction).ToArray())
        {
            star.Object.Active = hidden-- <= 0;
            if (star.Object.Active)
            {
                star.Object.GetOrAdd<StarTwinkling>().BeginStarAnimation(
                    StarConfigs[random.NextInt(0, StarConfigs.Length)]);
            }
        }
    }
}
