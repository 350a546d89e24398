/*
 * Builds the row of one topic from its current data. A locked topic gets a grey-text row with its
 * unlock condition, and an open one gets a button, its percentage and a bar in its own colour.
 * Nothing is updated later, so a change in progress needs a new call to Build.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A topic of the course with the learner's progress. Pressing it starts a session with only this
/// topic.</summary>
internal static class TopicButton
{
    private const float Height = 66;

    public static SceneObject Build(EarTrainingTopic topic, Action<string> start)
    {
        SceneObject button = new(topic.Name)
        {
            new LayoutElement { Preferred = new(-1, Height), Flexible = new(1, -1) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
        };
        // Returns before the button, the focus ring and the hover shade are added, so a locked
        // topic can't be pressed.
        if (topic.IsLocked)
        {
            return button.With(
                TopicTile.BuildLockedTile(), BuildNameLabel(topic, "text-secondary"),
                Parts.Text(
                    "Opens with " + topic.UnlockCondition, "Caption 1", Anchored.Inside(72, 36, 16, 0),
                    "text-tertiary"));
        }

        button.Add(new Button { Clicked = { () => start(topic.Name) } });
        button.Add(new FocusRing { Radius = Cards.Radius });
        button.Add(new HoverShade { Radius = Cards.Radius });
        // The bar counts to 100 while Progress runs from 0 to 1, so 0.4 becomes 40.
        var bar = Progress.Bar(Anchored.Bottom(Progress.Height), 100 * topic.Progress);
        bar.Find("Done")?.Get<RoundedImage>()?.Colour = topic.Color;
        return button.With(
            TopicTile.Build(topic.Color), BuildNameLabel(topic, "text-primary"),
            Parts.Text(
                ResultRow.FormatPercent(topic.Progress), "Title 2", Anchored.TopRight(16, 12, 60, 22), "text-secondary",
                HorizontalAlignment.Right),
            new SceneObject("Mastery") { Anchored.Inside(72, 0, 16, 16), bar });
    }

    /// <summary>
    /// The inset of 80 on the right keeps the name clear of the percentage, which takes up 16 + 60
    /// = 76.
    /// </summary>
    private static SceneObject BuildNameLabel(EarTrainingTopic topic, string colour) =>
        Parts.Text(topic.Name, "Title 2", Anchored.Inside(72, 12, 80, 0), colour);
}
