/*
 * Fills the challenge's page with a column of an explanation, a completion card and today's
 * chests. The constructor builds the column once and leaves the list of chests empty. Enabling the
 * page asks the manager for a challenge and starts the countdown. Each model update goes through
 * DisplayCurrentChallenge, which switches the two cards on or off and builds the chests anew.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>Shows today's chests, and links to the pages where they are filled.</summary>
internal sealed class DailyChallengePageViewContent : DailyChallengeLink.Content
{
    /// <summary>
    /// The countdown shows whole minutes, so a refresh this often keeps its text within about 20
    /// seconds of the clock.
    /// </summary>
    private const float TimerIntervalSeconds = 20;

    private readonly SceneObject _chests = new("Chests")
    {
        new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
    };
    private readonly SceneObject _infoCard;
    private readonly SceneObject _completedCard;
    private readonly TextLabel _timeLeft = Parts.Label("", "Body 2", align: HorizontalAlignment.Center);

    public DailyChallengePageViewContent()
    {
        _infoCard = Cards.Column("Explanation", 8,
            new SceneObject("Words")
            {
                Parts.Label(
                    "Three tasks a day. Each one fills a chest with XP, the points that lift your levels.", "Body 2"),
            },
            Buttons.Tertiary("Got it", HideShortcutInfo, Anchored.Middle(200, 32)));
        _completedCard = Cards.Column("Completed", 4,
            new SceneObject("Words")
            {
                Parts.Label("All of today's tasks are done.", "Title 2", "text-success-darker",
                    HorizontalAlignment.Center),
            },
            new SceneObject("Timer") { _timeLeft });
        _completedCard.Get<RoundedImage>()?.Colour = Theme.Colour("surface-success");
        // The new object becomes this component's Object.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, PageFrame.Background(),
            PageFrame.TitleBar("Daily challenge", RouterSingleton.GoBack),
            PageFrame.Column(PageFrame.TitleHeight, 32, 12, _infoCard, _completedCard, _chests),
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        DailyChallengeManager.Instance?.CheckAndGenerateNewChallenge();
        StartRoutine(CountDown());
    }

    protected override void ModelDidUpdate(DailyChallengeViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        DisplayCurrentChallenge(newValue.ChallengeData);
    }

    private void DisplayCurrentChallenge(DailyChallengeData today)
    {
        _infoCard.Active = today.ShowShortcutInfo;
        _completedCard.Active = today.IsCompleted;
        // Each update rebuilds the list, so the old cards must go first or the chests would appear
        // twice. Clearing before the check below also empties the list when there is no challenge.
        _chests.DestroyChildren();
        // The first challenge isn't created yet.
        if (today.Objectives.Count == 0)
            return;
        foreach (var objective in today.Objectives)
            _chests.Add(new DailyChallengeCard(objective, OpenChests).Object);
        // The title is null unless a chest is full and unclaimed, so there is no button while
        // nothing can be opened.
        if (DailyChallengePopup.GetOpenTitle(today) is { } openTitle)
            _chests.Add(Buttons.Primary(openTitle, OpenChests));
        _chests.With(
            Sections.Title("Where to go"),
            Rows.Card("Links", [.. ChallengeShortcuts.SetupShortcuts(today.Objectives, SceneData)]));
    }

    private static void OpenChests() => DailyChallengeManager.Instance?.ShowDailyChallengeClaimOnly();

    /// <summary>
    /// Changes only the flag in the model and keeps the rest of the challenge. The card itself is
    /// switched in DisplayCurrentChallenge.
    /// </summary>
    private void HideShortcutInfo() => Swap(
        static page => page with { ChallengeData = page.ChallengeData with { ShowShortcutInfo = false } });

    private IEnumerator<Wait> CountDown()
    {
        while (true)
        {
            // Set before the wait, so the text is right as soon as the page is enabled and not 20
            // seconds later.
            _timeLeft.Text = DailyChallengePopup.TimeLeftText;
            yield return Wait.UnscaledSeconds(TimerIntervalSeconds);
        }
    }
}
