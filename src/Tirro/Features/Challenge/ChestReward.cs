using System.Globalization;
using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>The reward of a chest: a ball with the points, in the colour of their category, and rays that turn behind
/// it.</summary>
internal sealed class ChestReward
{
    private const float Height = 188;
    private const float Size = 124;

    /// <summary>The centre of the rays, where the ball starts.</summary>
    private const float Source = 216;
    private const int Count = 12;
    private const float Width = 12;

    /// <summary>Twice the distance to the farthest corner of the popup.</summary>
    private const float RayLength = 960;

    private static readonly Lazy<IconShape> RaysShape = new(Wedges);

    private readonly Group _ball = new() { Alpha = 0 };
    private readonly Group _light = new() { Alpha = 0 };
    private readonly SceneObject _turning;

    public ChestReward(DailyChallengeObjective objective)
    {
        // Both kinds of categories are numbered alike. The overall level has no look of its own.
        var look = ProgressionUIConfig.All.FirstOrDefault(
            look => look.Category == (ProgressionCategory)objective.PrimaryCategory);
        Light = look?.LevelBgColorId ?? "yellow/300";
        _turning = new("Sun")
        {
            Anchored.Middle(RayLength, RayLength),
            new Icon { Shape = RaysShape.Value, Colour = Theme.Colour(Light).WithAlpha(0.13f) },
        };
        Rays = new SceneObject("Rays") { CircleAt(0, Source), _light, _turning }.With(
            Glow(270, 110, 0.22f, 0), Glow(190, 50, 0.18f, Source - Height), Ripple(83, 3), Ripple(112, 9),
            Ripple(135, 3), Ripple(165, 9), Ripple(188, 3));
        Ball = new("Reward")
        {
            CircleAt(Size, Height), _ball,
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(look?.GradientStyleId ?? "action gradient"),
                Border = 5, BorderColour = Colour.White.WithAlpha(0.25f), Shadow = Theme.Elevation("2"),
            },
            Parts.Text($"+{objective.rewardAmount}", "Display", Anchored.Top(52, 32), "white/default",
                HorizontalAlignment.Center),
            Parts.Text("XP", "Overline", Anchored.Top(18, 80), "white/default", HorizontalAlignment.Center),
        };
    }

    public SceneObject Ball { get; }

    public SceneObject Rays { get; }

    /// <summary>The colour token of the rays.</summary>
    public string Light { get; }

    public void AnimateBallGlareAndNumbers(float moveDistance)
    {
        var place = Ball.Rect;
        var home = place.Position;
        place.Position = home - new Vector2(0, moveDistance);
        new Sequence(Ball).Insert(0, place.TweenPosition(home, 0.5f).Ease(Ease.OutBack))
            .Insert(0, _ball.TweenAlpha(1, 0.3f)).Insert(0, _light.TweenAlpha(1, 0.3f))
            .Insert(0.2f, place.PunchScale(new(0.2f), 0.8f, 8, 0.6f)).Play();
        StartGlareRotationSequence();
    }

    private void StartGlareRotationSequence() => new Sequence(_turning)
        .Append(_turning.Rect.TweenRotation(-300, 3).Ease(Ease.Linear))
        .Append(_turning.Rect.TweenRotation(-420, 3).Ease(Ease.OutCubic)).Play();

    private static RectNode CircleAt(float size, float fromTop) =>
        new() { Anchor = new(0.5f, 1), Position = new(0, -fromTop), SizeDelta = new(size) };

    private static SceneObject Glow(float size, float softness, float alpha, float y) => new("Glow")
    {
        Anchored.Middle(size, size, y: y),
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1").WithAlpha(alpha), Softness = softness,
        },
    };

    private static SceneObject Ripple(float radius, float width) => new("Ripple")
    {
        Anchored.Middle(2 * radius, 2 * radius),
        new Ring { Thickness = width, Colour = Theme.Colour("accent1").WithAlpha(0.2f) },
    };

    private static IconShape Wedges()
    {
        const float middle = IconShape.ViewBoxSize / 2;
        return new(string.Concat(Enumerable.Range(0, Count).Select(static ray =>
        {
            var way = (ray + 0.5f) * 360 / Count;
            var from = End(way - Width / 2);
            var to = End(way + Width / 2);
            return string.Create(CultureInfo.InvariantCulture, $"M{middle} {middle}L{from.X} {from.Y}L{to.X} {to.Y}Z");
        })));

        static Vector2 End(float degrees)
        {
            var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
            return new Vector2(middle) + new Vector2(sin, -cos) * middle;
        }
    }
}
