/*
 * Builds a panel with a bar for the overall level and a ring for each category in the manager's
 * UiConfigs. Levels come from the progress, and the share of the current level comes from the
 * ProgressionManager by way of Percent. The values are read once in Build, so a later change needs
 * a new panel.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Shows the learner's level in each category, and the overall level. The number that has just been reached
/// pulses.</summary>
internal static class LevelOverview
{
    private const float RingSize = 56;
    private const float PulseScale = 1.25f;

    /// <summary>
    /// The reached category is just compared with those of the rings: if none of them matches,
    /// nothing pulses.
    /// </summary>
    public static SceneObject Build(ProgressionManager levels, ProgressionCategory reached)
    {
        var progression = Progression.ProgressionData.Value;
        var overall = progression.UkuleleLevelData.UkeLevel;
        return new("Levels")
        {
            new RoundedImage { Radius = 16, Colour = Theme.Colour("surface-sunken") },
            new VerticalGroup { Padding = new(16, 14), Spacing = 12, ForceExpand = (true, false) },
            new SceneObject("Overall") { Parts.Label($"Ukelevel {overall}", "Title 2") },
            Progress.Bar(
                Anchored.Middle(280, Progress.Height), Percent(ProgressionCategory.UkuleleLevel, overall), "accent1"),
            new SceneObject("Categories") { new HorizontalGroup { ForceExpand = (true, false) } }.With(
                levels.UiConfigs.Select(config => BuildCategory(
                    config, progression.CategoryLevelData[config.Category], Percent(config.Category,
                        progression.CategoryLevelData[config.Category].Reached) / 100, config.Category == reached))),
        };

        // Turns a fraction into the percentage that the bar takes: 0.4 becomes 40. The rings take
        // a fraction, so their caller divides by 100 again.
        float Percent(ProgressionCategory category, int level) =>
            100 * levels.GetCurrentLevelCompletedPercentage(category, level);
    }

    private static SceneObject BuildCategory(
        ProgressionUIConfig config, CategoryLevel level, float progress, bool isReached)
    {
        var number = Parts.Label($"{level.Reached}", "Title 1", config.BarColorId, HorizontalAlignment.Center);
        SceneObject ring = new(config.Name)
        {
            new LayoutElement { Preferred = new(RingSize, RingSize + 30) },
            Progress.Ring(new()
            {
                Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), SizeDelta = new(RingSize),
            }, progress, config.Icon, config.BarColorId),
            new SceneObject("Number") { Anchored.Bottom(26), number },
        };
        // The tween is wrapped to run at the start instead of while the panel is being built. It
        // scales the number alone, so the ring around it keeps its size.
        if (isReached)
            ring.Add(new RunAtStart(() => number.Rect.TweenScale(PulseScale, 1).Repeat(6, LoopKind.BackAndForth)));
        return ring;
    }
}
