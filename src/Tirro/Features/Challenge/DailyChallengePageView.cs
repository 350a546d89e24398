using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Challenge;

/// <summary>The challenge as its page shows it.</summary>
public sealed record DailyChallengeViewModel(Url Url, DailyChallengeData ChallengeData)
{
    public IReadOnlyList<ChallengeCategory> ShortcutCategories => ChallengeData.GetShortcutCategories();
}

/// <summary>The events of the challenge's page.</summary>
public sealed class DailyChallengeSceneData
{
    /// <summary>Raised when the learner follows the link to today's practice, with the scroll position for that page: 1
    /// is its top.</summary>
    public SceneEvent<float> OnPracticeShortcutUsed { get; init; } = new();
}

/// <summary>The common base of the view and the content of the challenge's page.</summary>
public abstract class DailyChallengeLink : ReactiveLink<DailyChallengeViewModel, DailyChallengeSceneData>;

/// <summary>The page with today's chests, and links to the pages where they are filled.</summary>
internal sealed class DailyChallengePageView : DailyChallengeLink.SceneView
{
    public const string PageUrl = "challenge/";

    public static PageEntry Entry { get; } = new(PageUrl.TrimEnd('/'), "Daily challenge", Build);

    public override IMutableObservable<DailyChallengeViewModel> CreateViewModel() =>
        CoreModelLocator.CoreModel.DailyChallengeDataCursor().CursorGetSet(
            static today => new DailyChallengeViewModel(default, today),
            static (_, page) => page.ChallengeData);

    protected override void WakeStep()
    {
        base.WakeStep();
        ShowContent = true;
    }

    private static SceneObject Build() => ViewPage.Build(
        "Daily challenge page",
        static page => new DailyChallengePageView
        {
            SceneData = new(),
            ViewContainer = new(
                page, static () => new DailyChallengePageViewContent().Object, VisibilityAndActiveStatus.Nothing),
        });
}
