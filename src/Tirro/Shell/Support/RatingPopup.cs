using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Asks the learner to rate the application. Many stars lead to the store, few to a mail to us.</summary>
internal static class RatingPopup
{
    private const int MaxStars = 5;
    private const int MinStarsForStore = 4;
    private const float Size = 48;
    private const string ToStore = "store";
    private const string ToUs = "email";

    public static void Show(string triggerSource)
    {
        StarsRatingAnalytics reports = new() { TriggerSource = triggerSource };
        Dismissible ending = new();
        SceneObject[] given = [.. Enumerable.Range(0, MaxStars).Select(static _ =>
            Parts.Icon("star-filled", RectNode.Fill(8), "yellow/300").With(new Group()))];
        StarsRating rating = new() { Graphics = given, MinRatingForStore = MinStarsForStore, UseAnimations = true };
        var way = ToStore;
        rating.OnAppearAnim.Add(rating.ShakeStar);
        rating.OnNavigateStoreRating.Add(rating.ToStoreRating);
        rating.OnRequestEmail.Add(rating.ToFeedbackEmail);
        var answers = PopupFrame.AnswerButtons(
            ["Tell others", "Not now"], place => ending.Dismiss(place == 0 ? way : "later"));
        rating.UserRatedLessThanMaximum.Add(isLess =>
        {
            way = isLess ? ToUs : ToStore;
            answers.GetBelow<SimpleButton>()?.Text = isLess ? "Tell us what is missing" : "Tell others";
        });
        PopupManager.ShowAndAwait(PopupFrame.Build(
            "Rating", PopupFrame.Medal("ukulele"),
            PopupFrame.TitleAndText("How do you like Tirro?", "Every answer makes it better."),
            new SceneObject("Stars")
            {
                new HorizontalGroup { Alignment = new(0.5f, 0.5f) }, new FocusRow(),
            }.With(given.Select(Star)), answers).With(ending).With(rating), ending.Dismissed)
            .Then(answer =>
            {
                reports.OnRatingTriggersResult(answer);
                if (answer == ToStore)
                    rating.NavigateToRating();
                else if (answer == ToUs)
                    rating.OnRequestEmail.Raise();
            });
        reports.OnRatingTriggersShown();

        SceneObject Star(SceneObject star, int place) =>
            Buttons.Icon("star", () => Choose(place + 1), Anchored.Middle(Size, Size), "grey/400", Size - 16)
                .With(star);

        void Choose(int stars)
        {
            reports.SetStars(stars);
            rating.SetStars(stars);
        }
    }
}
