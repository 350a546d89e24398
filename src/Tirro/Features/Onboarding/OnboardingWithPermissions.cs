using Tirro.Shell;

namespace Tirro.Onboarding;

/// <summary>Leads the learner through the pages of the onboarding. Whether a page is shown is decided when it is
/// reached.</summary>
public sealed partial class OnboardingWithPermissions : BasicBehaviour
{
    /// <summary>The choice that is reported if the learner has seen all pages.</summary>
    private const string NoMorePages = "close";

    /// <summary>The highest index of a page that the learner has reached.</summary>
    private int _furthestPage = -1;

    /// <summary>The pages in their order, which is also the drawing order.</summary>
    public IReadOnlyList<OnboardingPageConfig> Pages { get; set; } = [];

    /// <summary>The seconds in which a page slides in.</summary>
    public float SwitchDuration { get; set; } = 0.3f;

    /// <summary>The name of this onboarding in analytics.</summary>
    public string Id { get; set; } = "";

    /// <summary>Raised when the learner may be asked whether they want news by email.</summary>
    public SceneEvent OnProceedEmailConsent { get; } = new();

    /// <summary>Raised with the index of a page when it is reached for the first time.</summary>
    public SceneEvent<int> OnOnboardingStep { get; } = new();

    /// <summary>Raised with 0 for the page that the learner leaves, and with 1 for each page that is skipped.</summary>
    public SceneEvent<int> OnOnboardingStepCompleted { get; } = new();

    public SceneEvent OnPendingOperationTrue { get; } = new();

    public SceneEvent OnPendingOperationFalse { get; } = new();

    /// <summary>Raised at the end, with the choice that ended the onboarding.</summary>
    public SceneEvent<string> OnDismiss { get; } = new();

    public int PageIndex { get; private set; } = -1;

    public string? PageName => IsPageIndex(PageIndex) ? GetRoot(PageIndex).Name : null;

    public void NextPage() => _ = NextPageAsync();

    /// <summary>Goes to the next page that is meant for this learner. An error is logged, and ends the step.</summary>
    public async Task NextPageAsync()
    {
        var previousIndex = PageIndex;
        try
        {
            await FindNextPage();
            // Learners who only want to tune don't see the pages on lessons.
            if (!IsPageIndex(PageIndex) || (PageName is "PS" or "Journey" && Funnel5Experiment.IsEnabledAndTunerUser))
                OnboardingCompleted(NoMorePages);
            else
                await MoveTo(PageIndex, previousIndex);
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }
    }

    /// <summary>Goes to a page. On the way forward, pages that aren't meant for this learner are skipped. On the way
    /// back, that isn't checked.</summary>
    public void GoToPage(int index) => GoToPageAsync(index).LogErrors();

    public void GoToPage(string pageName) => GoToPage(IndexOf(page => page.PageRoot?.Name == pageName));

    public void GoToPage(SceneObject pageRoot) => GoToPage(IndexOf(page => page.PageRoot == pageRoot));

    /// <summary>Ends the onboarding from the last page. From any other one it goes to the next.</summary>
    public void OnboardingCompleted(string withChoice)
    {
        Log.Message($"[Onboarding] DismissPopup {withChoice} {PageIndex}/{Pages.Count}\n{Environment.StackTrace}");
        if (PageIndex < Pages.Count)
            NextPage();
        else
            OnDismiss.Raise(withChoice);
    }

    /// <summary>Called when a page starts or stops waiting for something, such as a new account.</summary>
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
        // The onboarding is already closing.
        if (PageIndex == Pages.Count)
            return;
        if (index < PageIndex)
        {
            await MoveTo(index, PageIndex);
            return;
        }

        while (PageIndex < index)
            await NextPageAsync();
    }

    /// <summary>Passes over the pages that aren't meant for this learner, maybe to the end.</summary>
    private async Task FindNextPage()
    {
        var previousIndex = PageIndex;
        do
        {
            OnOnboardingStepCompleted.Raise(PageIndex == previousIndex ? 0 : 1);
            PageIndex++;
        }
        while (IsPageIndex(PageIndex) && !await ShouldOpenPage(Pages[PageIndex].ShowPageFor, GetRoot(PageIndex).Name));

        ReachedPage(PageIndex);
    }

    /// <summary>Shows a page. It slides over the previous one, or on the way back, that slides away.</summary>
    private async Task MoveTo(int index, int previousIndex)
    {
        var page = GetRoot(index);
        PageIndex = index;
        if (!IsPageIndex(previousIndex))
        {
            page.Active = true;
            SetPageInteractive(page, true);
        }
        else if (previousIndex < index)
        {
            await SwitchPageAnimation(GetRoot(previousIndex), page, forward: true);
        }
        else
        {
            await SwitchPageAnimation(page, GetRoot(previousIndex), forward: false);
        }
    }

    /// <summary>Reports a page that is reached for the first time.</summary>
    private void ReachedPage(int page)
    {
        if (page <= _furthestPage)
            return;
        _furthestPage = page;
        OnOnboardingStep.Raise(page);
    }

    private bool IsPageIndex(int index) => index >= 0 && index < Pages.Count;

    private SceneObject GetRoot(int index) =>
        Pages[index].PageRoot ?? throw new InvalidOperationException($"Page {index} of the onboarding has no object.");

    /// <summary>Returns the index of a page, or the number of pages if it isn't found.</summary>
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
