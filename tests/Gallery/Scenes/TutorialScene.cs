/*
 * Shows the tuner's status tutorial above a column of cards, one for each ukulele tuning, and puts
 * a spotlight on the second card.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.Tuner;

namespace Gallery;

/// <summary>The tuner's demonstration, a highlighted element with its bubble, and cards with tunings.</summary>
public static class TutorialScene
{
    public static SceneObject Build()
    {
        // The array keeps one set of cards; a lazy sequence would build others at each pass, and
        // the selected card would not be the one shown.
        var cards = UkuleleModel.Ukulele.ukuleleTunings.Select(static tuning =>
        {
            var made = TuningCard.Build();
            made.Get<TuningCard>()?.InitWithoutViewContent(tuning);
            return made;
        }).ToArray();
        // Needs at least two tunings.
        cards[1].Get<TuningCard>()?.Select();
        return new("Tutorial")
        {
            new Canvas(), PageFrame.Background(),
            new SceneObject("Demonstration")
            {
                Anchored.Top(140, 20, 50), new VerticalGroup { ForceExpand = (true, false) },
                TunerStatusIndicatorTutorial.Build(),
            },
            new SceneObject("Cards")
            {
                Anchored.Top(500, 170, 20), new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
            }.With(cards),
            Spotlight.Build(cards[1].Rect),
        };
    }
}
