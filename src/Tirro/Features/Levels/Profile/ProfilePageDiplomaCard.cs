/*
 * Builds a card in one of three looks: earned, begun or not begun. Initialize reads the claim and
 * the unit's progress once, and from them come the medal, the text, the bar and the link's target.
 * The card doesn't follow later changes, so it has to be built again to show them.
 */
using Tirro.Learn;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The profile's card for a diploma, with the progress towards it.</summary>
internal static class ProfilePageDiplomaCard
{
    private const float Height = 88;
    private const float MedalSize = 56;
    private const float RingSize = 66;

    public static SceneObject Initialize(Diploma diploma)
    {
        // A claim also adds "?claim=true" to the link, which lets the diploma's page skip its
        // checklist.
        var isClaimed = Progression.ProgressionData.Value.DiplomasEvents.ContainsKey(diploma.Id);
        var (path, done, total, isCompleted) = UnitProgressState.ForDiploma(diploma);
        // A claim is enough, even if the unit doesn't count as completed.
        var isEarned = isClaimed || isCompleted;

        // The title moves up from 23 to 15 when a bar has to fit below the two lines of text.
        var card = Cards.Link(diploma.Name, Select, Height).With(
            BuildMedal(diploma, isEarned),
            Parts.Line(diploma.Name, "Title 2", Anchored.Inside(92, isEarned || done == 0 ? 23 : 15, 44, 0),
                vertical: VerticalAlignment.Top));
        // Having begun is what earns the bar: 12 of 48 lessons give 25 percent, while 0 lessons
        // fall through to the plain module range.
        if (!isEarned && done > 0)
        {
            return card.With(
                Parts.Line($"{done} of {total} lessons", "Caption 1", Anchored.Inside(92, 35, 44, 0),
                    vertical: VerticalAlignment.Top),
                Progress.Bar(CreateBarRect(), 100f * done / total, diploma.AccentColorKey));
        }

        var modules = $"Modules {diploma.BeginAt} to {diploma.UnlockedAt}";
        // The claimed case has to come first, since a claimed diploma is earned as well and would
        // otherwise be shown as waiting.
        var state = (isClaimed, isEarned) switch
        {
            (true, _) => modules + " · claimed",
            (_, true) => "Your diploma is waiting",
            _ => modules,
        };
        return card.With(
            Parts.Line(state, "Caption 1", Anchored.Inside(92, 46, 44, 0), vertical: VerticalAlignment.Top));

        // A diploma that isn't earned leads to the learner's next lesson, or on the other path to its own page, which
        // tells what is missing.
        void Select() => RouterSingleton.PushUrl(
            !isEarned && ActivityDataManager.Instance?.GetTuningType() == path
            && Progression.GetContinueLink(diploma) is { Length: > 0 } next ? next
                : $"diploma/{diploma.Id}" + (isClaimed ? "?claim=true" : ""));
    }

    private static RectNode CreateBarRect()
    {
        var rect = Anchored.Bottom(6, 18);
        // The offsets set the left edge to 92, in line with the texts, and keep the height at 6,
        // from 18 to 24.
        rect.SetOffsets(new(92, 18), new(-46, 24));
        return rect;
    }

    private static SceneObject BuildMedal(Diploma diploma, bool isEarned)
    {
        RoundedImage disc = new() { Radius = CornerRadius.Capsule };
        if (isEarned)
            disc.Gradient = Theme.Gradient(diploma.ForegroundGradientKey);
        else
            disc.Colour = Theme.Colour("surface-sunken");
        return new("Medal")
        {
            Anchored.Left(12, RingSize, RingSize),
            new Ring { Thickness = 1.5f, Colour = Theme.Colour(isEarned ? diploma.AccentColorKey : "grey/400") },
            new SceneObject("Disc")
            {
                Anchored.Middle(MedalSize, MedalSize), disc,
                Parts.Icon(isEarned ? diploma.Icon : "lock", Anchored.Middle(28, 28),
                    isEarned ? "white/default" : "grey/700"),
            },
        };
    }
}
