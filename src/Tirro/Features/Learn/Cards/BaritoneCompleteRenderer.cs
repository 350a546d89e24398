using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("baritone_complete")]
internal sealed partial record BaritoneCompleteItem() : CardItem;

/// <summary>The card at the end of the baritone path. It leads to the standard path, past what is the same on every
/// ukulele.</summary>
public sealed class BaritoneCompleteRenderer : ContentItemRenderer
{
    public const float Height = 96;

    private const int NextModule = 12;
    private const string NextModuleUrl = "learn/module_3_12.json";

    private BaritoneCompleteRenderer() { }

    public static SceneObject Build() => CardBackground.Build(
        "Baritone complete", Anchored.Top(Height), Cards.Radius, new BaritoneCompleteRenderer(), Select,
        new SceneObject("Body")
        {
            RectNode.Fill(), Pictures.Medal(Anchored.Left(16, 64, 64), "ukulele", "diploma-baritone"),
            Parts.Text("There is more to play", "Title 1", Anchored.Inside(96, 22, 40, 46)),
            Parts.Text("Go on with a standard ukulele", "Caption 1", Anchored.Inside(96, 50, 40, 20)),
            Parts.Icon("forward", Anchored.Right(14, 20, 20), "grey/500"),
        });

    /// <summary>Whether the learner plays a baritone, and has completed all modules of its path.</summary>
    public static bool IsPathCompleted() =>
        CoreModelLocator.CoreModel.Value is { InstrumentDefinitionData.UkuleleTuning: TuningType.Baritone } model
        && ActivityDataManager.Instance?.GetCollectionNamesForLearningPath("baritone").All(
            module => model.ContentVisits.GetCollectionCompletionState(module) == CompletionState.Completed) == true;

    public override void Render(JsonNode json, IContentRenderingContext context) { }

    /// <summary>Switches to the standard path, and lets its page scroll to the learner's module.</summary>
    private static void Select()
    {
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            ContentVisits = (model.ContentVisits with { LearnPageFirstLoad = false })
                .WithSkip("standard", Math.Max(NextModule, model.ContentVisits.GetPlace("standard")))
                .WithContentVisitState(NextModuleUrl, ContentState.Visited),
            InstrumentDefinitionData = new(TuningType.Standard),
        });
        ToastManager.Show(
            "Lessons, chords and tuner are for G\u00A0C\u00A0E\u00A0A now.", Theme.Icon("ukulele"),
            position: ToastPosition.Bottom);
    }
}
