/*
 * Shows the rating popup and acts on its result. A tap on a star goes through Choose to the
 * analytics and to StarsRating, whose event then sets the target and the text of the answer
 * button. Closing the popup yields that target or "later", which is reported before the store or
 * the mail opens.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Asks the learner to rate the application. Many stars lead to the store, few to a mail to us.</summary>
internal static class RatingPopup
{
    private const int MaxStars = 5;
    private const int MinStarsForStore = 4;
    private const float StarSize = 48;
    private const string StoreTarget = "store";
    private const string MailTarget = "email";

    public static void Show(string triggerSource)
    {
        StarsRatingAnalytics reports = new() { TriggerSource = triggerSource };
        Dismissible dismissible = new();
        // The filled stars lie over the grey buttons, and StarsRating fades them through their
        // groups.
        SceneObject[] filledStars = [.. Enumerable.Range(0, MaxStars).Select(static _ =>
            Parts.Icon("star-filled", RectNode.Fill(8), "yellow/300").With(new Group()))];
        StarsRating rating =
            new() { Graphics = filledStars, MinRatingForStore = MinStarsForStore, UseAnimations = true };
        // Applies until stars are chosen, so the first button leads to the store without a choice.
        var ratingTarget = StoreTarget;
        rating.OnAppearAnim.Add(rating.ShakeStar);
        rating.OnNavigateStoreRating.Add(rating.ToStoreRating);
        rating.OnRequestEmail.Add(rating.ToFeedbackEmail);
        // Reads the target at the click, not now, so a later choice of stars still counts.
        var answers = PopupFrame.AnswerButtons(
            ["Tell others", "Not now"], index => dismissible.Dismiss(index == 0 ? ratingTarget : "later"));
        rating.UserRatedLessThanMaximum.Add(isLess =>
        {
            // With a minimum of 4, three stars give true and lead to the mail, four give false and
            // lead back to the store.
            ratingTarget = isLess ? MailTarget : StoreTarget;
            answers.GetBelow<SimpleButton>()?.Text = isLess ? "Tell us what is missing" : "Tell others";
        });
        PopupManager.ShowAndAwait(PopupFrame.Build(
            "Rating", PopupFrame.Medal("ukulele"),
            PopupFrame.TitleAndText("How do you like Tirro?", "Every answer makes it better."),
            new SceneObject("Stars")
            {
                new HorizontalGroup { Alignment = new(0.5f, 0.5f) }, new FocusRow(),
            }.With(filledStars.Select(Star)), answers).With(dismissible).With(rating), dismissible.Dismissed)
            .Then(answer =>
            {
                // Other answers, such as "later", are reported and lead nowhere.
                reports.OnRatingTriggersResult(answer);
                if (answer == StoreTarget)
                    rating.NavigateToRating();
                else if (answer == MailTarget)
                    rating.OnRequestEmail.Raise();
            });
        reports.OnRatingTriggersShown();

        // The index starts at 0, so the third star chooses 3.
        SceneObject Star(SceneObject star, int index) =>
            Buttons.Icon(
                "star", () => Choose(index + 1), Anchored.Middle(StarSize, StarSize), "grey/400", StarSize - 16)
                .With(star);

        void Choose(int stars)
        {
            reports.SetStars(stars);
            rating.SetStars(stars);
        }
    }
}
