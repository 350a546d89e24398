namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Carries a learner through the onboarding. Each page that is reached decides anew whether it is
/// shown.</summary>
public sealed partial class OnboardingWithPermissions : BasicBehaviour
{
    private const string NoMorePages = "close";

    private int _maximumPage = -1;

    /// <summary>In the order in which they come, which is also the order in which they lie above one another.</summary>
    public IReadOnlyList<OnboardingPageConfig> Pages { get; set; } = [];

    public float SwitchDuration { get; set; } = 0.3f;

    /// <summary>Under which name analytics knows this onboarding.</summary>
    public string Id { get; set; } = "";

    public SceneEvent OnProceedEmailConsent { get; } = new();

    /// <summary>A page further on than all before, by its place.</summary>
    public SceneEvent<int> OnOnboardingStep { get; } = new();

    /// <summary>0 for the page that the learner leaves, 1 for each that is passed over.</summary>
    public SceneEvent<int> OnOnboardingStepCompleted { get; } = new();

    public SceneEvent OnPendingOperationTrue { get; } = new();

    public SceneEvent OnPendingOperationFalse { get; } = new();

    /// <summary>All is said; with the choice that ended it.</summary>
    public SceneEvent<string> OnDismiss { get; } = new();

    public int PageIndex { get; private set; } = -1;

    public string? PageName => IsPage(PageIndex) ? RootOf(PageIndex).Name : null;

    public void NextPage() => _ = NextPageAsync();

    /// <summary>One step forward. Whatever goes wrong in it is logged, and the learner stays where they are.</summary>
    public async Task NextPageAsync()
    {
        try
        {
            await StepForward();
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }
    }

    /// <summary>Forward the pages on the way are asked whether they are shown; back they are not.</summary>
    public void GoToPage(int index) => GoToPageAsync(index).LogErrors();

    public void GoToPage(string pageName) => GoToPage(IndexOf(page => page.PageRoot?.Name == pageName));

    public void GoToPage(SceneObject pageRoot) => GoToPage(IndexOf(page => page.PageRoot == pageRoot));

    /// <summary>On any page but the last one this only leads on.</summary>
    public void OnboardingCompleted(string withChoice)
    {
        Log.Message($"[Onboarding] DismissPopup {withChoice} {PageIndex}/{Pages.Count}\n{Environment.StackTrace}");
        if (PageIndex < Pages.Count)
            NextPage();
        else
            OnDismiss.Raise(withChoice);
    }

    /// <summary>While a page waits for something, for example while an account is made.</summary>
    public void OnPendingOperation(bool isPendingOperation) =>
        (isPendingOperation ? OnPendingOperationTrue : OnPendingOperationFalse).Raise();

    protected override void WakeStep()
    {
        foreach (var page in Pages)
            page.PageRoot?.Active = false;
    }

    protected override void StartStep() => GoToPage(0);

    private async Task GoToPageAsync(int index)
    {
        // All is said, and it is on its way out.
        if (PageIndex == Pages.Count)
            return;
        if (index < PageIndex)
        {
            var (target, left) = (RootOf(index), RootOf(PageIndex));
            _ = SwitchPageAnimation(target, left, forward: false);
            PageIndex = index;
        }
        else
        {
            while (PageIndex < index)
                await NextPageAsync();
        }

        ReachedPage(PageIndex);
    }

    private async Task StepForward()
    {
        var from = PageIndex;
        do
        {
            OnOnboardingStepCompleted.Raise(PageIndex == from ? 0 : 1);
            PageIndex++;
        }
        while (IsPage(PageIndex) && !await ShouldOpenPage(Pages[PageIndex].ShowPageFor, RootOf(PageIndex).Name));

        ReachedPage(PageIndex);
        if (!IsPage(PageIndex))
        {
            OnboardingCompleted(NoMorePages);
            return;
        }

        var page = RootOf(PageIndex);
        if (Funnel5Experiment.IsEnabledAndTunerUser && page.Name is "PS" or "Journey")
        {
            // Whoever only wants to tune need not hear about lessons.
            OnboardingCompleted(NoMorePages);
        }
        else if (IsPage(from))
        {
            await SwitchPageAnimation(RootOf(from), page, forward: true);
        }
        else
        {
            page.Active = true;
            SetPageInteractive(page, true);
        }
    }

    private void ReachedPage(int page)
    {
        if (page <= _maximumPage)
            return;
        _maximumPage = page;
        OnOnboardingStep.Raise(page);
    }

    private bool IsPage(int index) => index >= 0 && index < Pages.Count;

    private SceneObject RootOf(int index) =>
        Pages[index].PageRoot ?? throw new InvalidOperationException($"Page {index} of the onboarding has no object.");

    /// <summary>The end for a page that there is not.</summary>
    private int IndexOf(Func<OnboardingPageConfig, bool> isPage)
    {
        for (var i = 0; i < Pages.Count; i++)
        {
            if (isPage(Pages[i]))
                return i;
        }

        return Pages.Count;
    }
}
