/*
 * Shows how far the learner is towards a unit's diploma and leads on from there. Build connects
 * the card's background to Select, and Render later looks up the diploma, stores two links and
 * rebuilds the body. Select works only from those stored links, so a click does nothing until a
 * render has found a diploma.
 */
using Tirro.Levels;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("diploma_tracker")]
internal sealed partial record DiplomaTrackerItem(string Unit = "") : CardItem;

/// <summary>A card with the progress towards a unit's diploma.</summary>
public sealed class LessonPageDiplomaTracker : ContentItemRenderer
{
    public const float Height = 76;

    private const string DiplomaUrlBase = "diploma/";

    private string _continueLink = "";
    private string _diplomaLink = "";

    private LessonPageDiplomaTracker() { }

    public static SceneObject Build()
    {
        LessonPageDiplomaTracker card = new();
        return CardBackground.Build("Unit", Anchored.Top(Height), Cards.Radius, card, card.Select);
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // When no diploma is found for the unit, the body and both links stay as the previous
        // render left them.
        if (ProgressionManager.Instance?.GetDiplomaConfig(new DiplomaTrackerItem(json).Unit) is not { } diploma)
            return;
        var (_, done, total, isDone) = UnitProgressState.ForDiploma(diploma);
        var isClaimed = IsClaimed(diploma.Id);
        // The parameter skips the checklist.
        _diplomaLink = DiplomaUrlBase + diploma.Id + (isClaimed ? "?claim=true" : "");
        // Once all is done, both links are the same, so Select opens the diploma's page wherever
        // the learner is.
        _continueLink = isDone ? _diplomaLink : Progression.GetContinueLink(diploma);
        var colour = isDone ? "text-success-darker" : null;
        var bar = Anchored.Bottom(Progress.Height, 12);
        // The left offset of 84 clears the medal, which ends at 12 + 56 = 68; the bar's lower edge
        // is 12 above the card's.
        bar.SetOffsets(new(84, 12), new(-80, 12 + Progress.Height));
        // Without the bar the words stand in the middle.
        var top = isDone ? 15 : 8;
        // The check avoids dividing by zero, and 100f keeps the fraction: 3 of 8 lessons give
        // 37.5.
        var percent = total > 0 ? 100f * done / total : 0;
        Body.ReplaceChildren([
            Pictures.SmallMedal(Anchored.Left(12, 56, 56), diploma.Icon, diploma.ForegroundGradientKey),
            Parts.Text("Unit: " + diploma.Name, "Title 2", Anchored.Inside(84, top, 40, 40 - top), colour),
            Parts.Text(!isDone ? $"{done}/{total} lessons completed"
                : isClaimed ? "You have earned this diploma" : "Your diploma is ready to be claimed",
                "Caption 1", Anchored.Inside(84, top + 23, 40, 20 - top), colour),
            Parts.Icon("forward", Anchored.Right(12, 20, 20), isDone ? "green/forest" : "grey/500"),
            .. isDone ? Array.Empty<SceneObject>()
                : [Progress.Bar(bar, percent, gradient: Theme.Gradient(diploma.ForegroundGradientKey))],
        ]);
    }

    /// <summary>
    /// A diploma counts as claimed as soon as the progression data's diploma events contain its id.
    /// </summary>
    private static bool IsClaimed(string diploma) =>
        Progression.GetDiplomaWithId(Progression.ProgressionData.Value.DiplomasEvents.Values, diploma) is not null;

    /// <summary>Opens the module with the next lesson. If that is this page, the diploma's page tells what is
    /// missing.</summary>
    private void Select()
    {
        if (_continueLink.Length == 0)
            return;
        // Only the paths are compared, so a different query still counts as the same page.
        var isHere = Url.Parse(_continueLink).Path == Url.Parse(RouterSingleton.CurrentUrl).Path;
        RouterSingleton.PushUrl(isHere ? _diplomaLink : _continueLink);
    }
}
