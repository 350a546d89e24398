/*
 * Shows a card that opens the challenge page, with a chest and a line of text that follow the
 * day's data. Build makes the card and its parts once. While the button is enabled, its
 * subscription calls Show, which redraws only the chest and the words.
 */
using Tirro.Learning;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Rewards;

using Orvo.Core;

/// Leads to the chests of the day, and tells how many wait.
internal sealed class DailyChallengeButton : LifecycleBehaviour
{
    private readonly SceneObject _chest = new("Sign") { Place.Left(16, 64, 64) };
    private readonly TextLabel _words = Parts.Label("", "Caption 1");

    private DailyChallengeButton() { }

    public static SceneObject Build()
    {
        DailyChallengeButton button = new();
        return Cards.Leading("Daily challenge", static () => RouterSingleton.PushUrl(DailyChallengePage.Address), 96)
            .With(button).With(
                button._chest, Parts.Text("Daily challenge", "Title 1", Place.At(96, 24, 230, 26)),
                new SceneObject("Words") { Place.At(96, 50, 240, 20), button._words });
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // Subscribed anew at each enabling, since the subscription ends with each disabling.
        SubscribeUntilDisable(CoreModelLocator.CoreModel.DailyChallengeDataCursor(), Show);
    }

    private void Show(DailyChallengeData today)
    {
        // Full but not yet claimed. The first such objective decides which chest is drawn; without
        // one it is gold.
        var waiting = today.Objectives.Find(static objective => objective is { IsCompleted: true, IsClaimed: false });
        var open = today.Objectives.Count(static objective => objective.IsClaimed);
        // The old chest has to go first, or each change would add another on top.
        _chest.DestroyChildren();
        _chest.Add(Chest.Build(Place.Middle(56, 50), waiting?.Tier ?? ChallengeTier.Gold,
            today.IsCompleted && waiting is null));
        // A full chest is told of first, because a completed day may still have rewards to claim.
        // One claimed out of three, with none waiting, gives "1 of 3 chests are open".
        _words.Text = waiting is not null ? "A chest is full. Open it!"
            : today.IsCompleted ? "All chests are open. Well done!"
            : open == 0 ? "Three chests wait for you" : $"{open} of {today.Objectives.Count} chests are open";
    }
}
