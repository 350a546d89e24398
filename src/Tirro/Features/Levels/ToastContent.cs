/*
 * Builds the scene object of a toast and plays its animation. The constructor draws the state
 * before the gain, apart from the XP difference, and AnimateGain then moves the bar and the level
 * to the state after it. Both need the same update, because the star is only built for a level-up
 * and the animation relies on it.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The content of the toast for one gain: its category, XP and level.</summary>
internal sealed class ToastContent
{
    /// <summary>How long the bar grows, in seconds.</summary>
    public const float GrowSeconds = 0.5f;

    /// <summary>How long the star flies after that, in seconds.</summary>
    public const float StarSeconds = 1.4f;

    /// <summary>
    /// The right insets of the bar, name and XP text are computed from this width, so a wider badge
    /// also narrows them.
    /// </summary>
    private const float BadgeWidth = 76;

    private readonly ProgressBar _bar;
    private readonly TextLabel _level;
    private readonly RectNode _badge = Anchored.Right(14, BadgeWidth, 40);
    private readonly RectNode _star = Anchored.TopLeft(22, 28, 36, 36);
    private readonly Group _starGroup = new() { Alpha = 0 };

    public ToastContent(ProgressionUpdate update)
    {
        // Throws if no configuration has the category of the update.
        var config = ProgressionUIConfig.All.First(config => config.Category == update.Category);
        // The bar starts at the old percentage: 30 of 120 XP gives 25, and a level that needs no
        // XP gives 0.
        var bar = Progress.Bar(
            Anchored.Inside(80, 56, BadgeWidth + 26, 26), GetProgressPercent(update.Before), config.BarColorId);
        _bar = bar.GetOrAdd<ProgressBar>();
        _level = Parts.Label(
            $"LVL:{update.Before.Level}", "Chord 3", "text-primary", vertical: VerticalAlignment.Middle);
        _level.Wrap = false;
        _level.MinSize = 9;
        Object = new("Gain")
        {
            RectNode.Fill(), Pictures.Tile(
                Anchored.Left(12, 56, 56), config.Icon, config.GradientStyleId, waveCorner: 0),
            Parts.Line(config.Name, "Title 2", Anchored.Inside(80, 22, BadgeWidth + 84, 42)),
            Parts.Text(
                $"+{update.After.Xp - update.Before.Xp}", "Button 2", Anchored.TopRight(BadgeWidth + 26, 26, 56, 20),
                "text-success", HorizontalAlignment.Right),
            bar,
            new SceneObject("Level")
            {
                _badge, new RoundedImage { Radius = 14, Colour = Theme.Colour(config.LevelBgColorId) },
                Parts.Icon("star-filled", Anchored.Left(8, 16, 16), config.BarColorId),
                new SceneObject("Number") { Anchored.Inside(28, 0, 4, 0), _level },
            },
        };
        if (update.IsLevelUp)
        {
            Object.Add(new SceneObject("Star", active: false)
            {
                _star, _starGroup, new Icon { Shape = Theme.Icon("star-filled"), Colour = Theme.Colour("accent1") },
            });
        }
    }

    public SceneObject Object { get; }

    public void AnimateGain(ProgressionUpdate update)
    {
        // On a level-up the bar fills to 100 instead of falling back to the smaller share of the
        // new level. From 80 of 100 XP to 15 of 150, it runs from 80 to 100, not to 10.
        _badge.TweenFloat(
            () => _bar.Progress, value => _bar.Progress = value,
            update.IsLevelUp ? 100 : GetProgressPercent(update.After),
            GrowSeconds).Ease(Ease.OutCubic);
        if (!update.IsLevelUp)
            return;
        _star.Object.Active = true;
        // The steps after the first wait take 0.3 + 0.3 + 0.3 + 0.5 = 1.4 seconds, which has to
        // match StarSeconds. Joined tweens run together with the flight and add no time.
        new Sequence(_star).Wait(GrowSeconds)
            .Append(_starGroup.TweenAlpha(1, 0.3f)).Append(_star.TweenScale(1.1f, 0.3f)).Wait(0.3f)
            .Append(_star.TweenWorldPosition(_badge.WorldMiddle, 0.5f)).Join(_star.TweenScale(0.2f, 0.5f))
            .Join(_star.TweenRotation(360, 0.5f)).Join(_starGroup.TweenAlpha(0.2f, 0.5f))
            .Completed(() =>
            {
                // The label keeps the old level until the star has reached the badge.
                _star.Object.Active = false;
                _level.Text = $"LVL:{update.After.Level}";
                _badge.PunchScale(new(0.15f), 0.4f);
            }).Play();
    }

    /// <summary>Returns the progress within the level in percent.</summary>
    private static float GetProgressPercent(LevelState state) =>
        state.XpNeededForLevel > 0 ? 100f * state.XpGainedForLevel / state.XpNeededForLevel : 0;
}
