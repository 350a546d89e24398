/*
 * Builds the two layers of a chest's reward and animates them. The constructor creates Rays and
 * Ball as separate objects, so that ChestPopup can put the chests between them. Both start
 * transparent through their groups, and stay so until AnimateBallGlareAndNumbers is called, which
 * happens when the chest opens. That call fades both in, lifts the ball and starts the turning of
 * the rays. The shape of the rays is computed once and shared by all rewards, while the colour is
 * set for each one.
 */
using System.Globalization;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>The reward of a chest: a ball with the number of XP, in the colour of their category, and rays that turn
/// behind it.</summary>
internal sealed class ChestReward
{
    private const float BallCentreY = 188;
    private const float BallSize = 124;

    /// <summary>The centre of the rays, where the ball starts.</summary>
    private const float RaysCentreY = 216;
    /// <summary>
    /// Twelve rays are 30 degrees apart. As each is 12 degrees wide, gaps of 18 degrees remain
    /// between them.
    /// </summary>
    private const int RayCount = 12;
    private const float RayDegrees = 12;

    /// <summary>Twice the distance to the farthest corner of the popup.</summary>
    private const float RayLength = 960;

    private static readonly Lazy<IconShape> RaysShape = new(BuildRays);

    private readonly Group _ballGroup = new() { Alpha = 0 };
    private readonly Group _raysGroup = new() { Alpha = 0 };
    /// <summary>
    /// Kept apart from the glows and ripples, its siblings under Rays, so that it can turn without
    /// them.
    /// </summary>
    private readonly SceneObject _rotatingRays;

    public ChestReward(DailyChallengeObjective objective)
    {
        // ChallengeCategory and ProgressionCategory have the same numbers. There is no config for the overall level.
        var config = ProgressionUIConfig.All.FirstOrDefault(
            config => config.Category == (ProgressionCategory)objective.PrimaryCategory);
        // Without a config for the category, the rays become yellow, and the ball below falls back
        // to the action gradient.
        RaysColour = config?.LevelBgColorId ?? "yellow/300";
        _rotatingRays = new("Sun")
        {
            Anchored.Middle(RayLength, RayLength),
            new Icon { Shape = RaysShape.Value, Colour = Theme.Colour(RaysColour).WithAlpha(0.13f) },
        };
        // The parent has size 0 and only marks the centre that its children are placed around. The
        // second glow is shifted by 216 - 188 = 28, the distance between the centres of the rays
        // and the resting ball.
        Rays = new SceneObject("Rays") { CreateCircleRect(0, RaysCentreY), _raysGroup, _rotatingRays }.With(
            BuildGlow(270, 110, 0.22f, 0), BuildGlow(190, 50, 0.18f, RaysCentreY - BallCentreY), BuildRipple(83, 3),
            BuildRipple(112, 9), BuildRipple(135, 3), BuildRipple(165, 9), BuildRipple(188, 3));
        // The ball is created at its resting place, which the animation reads as its target.
        Ball = new("Reward")
        {
            CreateCircleRect(BallSize, BallCentreY), _ballGroup,
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(config?.GradientStyleId ?? "action gradient"),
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
    public string RaysColour { get; }

    /// <summary>Lets the ball rise by a distance, in front of the turning rays.</summary>
    public void AnimateBallGlareAndNumbers(float moveDistance)
    {
        var ball = Ball.Rect;
        // Read the target before moving the ball. A second call during the rise would take a
        // position on the way for the target.
        var target = ball.Position;
        // Y grows upwards here, so subtracting starts the ball lower: with a distance of 100, it
        // rises from 288 to 188 below the top.
        ball.Position = target - new Vector2(0, moveDistance);
        // The steps overlap: the ball rises for 0.5 seconds and goes slightly past its target, the
        // fades take 0.3, and the punch begins at 0.2, before the ball has arrived.
        new Sequence(Ball).Insert(0, ball.TweenPosition(target, 0.5f).Ease(Ease.OutBack))
            .Insert(0, _ballGroup.TweenAlpha(1, 0.3f)).Insert(0, _raysGroup.TweenAlpha(1, 0.3f))
            .Insert(0.2f, ball.PunchScale(new(0.2f), 0.8f, 8, 0.6f)).Play();
        // The rays have their own sequence, as they turn for 6 seconds and the ball is done after
        // 1. They cover 300 degrees at an even 100 per second, then 120 more while slowing down.
        StartGlareRotationSequence();
    }

    /// <summary>Turns the rays evenly at first, and then lets them come to rest.</summary>
    private void StartGlareRotationSequence() => new Sequence(_rotatingRays)
        .Append(_rotatingRays.Rect.TweenRotation(-300, 3).Ease(Ease.Linear))
        .Append(_rotatingRays.Rect.TweenRotation(-420, 3).Ease(Ease.OutCubic)).Play();

    /// <summary>
    /// The anchor is the middle of the parent's top edge, so a distance downwards becomes a
    /// negative position.
    /// </summary>
    private static RectNode CreateCircleRect(float size, float fromTop) =>
        new() { Anchor = new(0.5f, 1), Position = new(0, -fromTop), SizeDelta = new(size) };

    private static SceneObject BuildGlow(float size, float softness, float alpha, float y) => new("Glow")
    {
        Anchored.Middle(size, size, y: y),
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1").WithAlpha(alpha), Softness = softness,
        },
    };

    private static SceneObject BuildRipple(float radius, float width) => new("Ripple")
    {
        Anchored.Middle(2 * radius, 2 * radius),
        new Ring { Thickness = width, Colour = Theme.Colour("accent1").WithAlpha(0.2f) },
    };

    /// <summary>
    /// Writes one closed triangle per ray as path text, from the middle of the view box to two
    /// points on the circle that touches its edges.
    /// </summary>
    private static IconShape BuildRays()
    {
        const float middle = IconShape.ViewBoxSize / 2;
        return new(string.Concat(Enumerable.Range(0, RayCount).Select(static ray =>
        {
            // The half step centres ray 0 at 15 degrees, with its edges at 9 and 21, and the last
            // one at 345.
            var direction = (ray + 0.5f) * 360 / RayCount;
            var from = End(direction - RayDegrees / 2);
            var to = End(direction + RayDegrees / 2);
            // The invariant culture keeps the decimal point. A culture with a decimal comma would
            // write coordinates that the path can't be read from.
            return string.Create(CultureInfo.InvariantCulture, $"M{middle} {middle}L{from.X} {from.Y}L{to.X} {to.Y}Z");
        })));

        static Vector2 End(float degrees)
        {
            // Degrees count clockwise from the top: 0 gives (0, -1), which is up because Y grows
            // downwards in a path, and 90 gives (1, 0), to the right.
            var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
            return new Vector2(middle) + new Vector2(sin, -cos) * middle;
        }
    }
}
