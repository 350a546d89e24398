/*
 * Lays out a grid of two rows with two exercise cards each, and a quiz button under them. Build
 * creates the four cards once, and each Render refills them from the JSON item instead of making
 * new ones. The quiz button doesn't come from the JSON: SetupRandomChordQuizButton rebuilds it
 * from the counts in QuizChords, in its open or its locked form.
 */
using Tirro.Learn;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

[GenerateJson("practice_cards")]
internal sealed partial record PracticeCardsItem() : CardItem
{
    public IReadOnlyList<PracticeCardItem> Cards { get; init; } = [];
}

[GenerateJson]
internal sealed partial record PracticeCardItem(string Title = "", string Subtitle = "", string Link = "");

/// <summary>Shows four cards with exercises, and below them a quiz with random chords that the learner knows.</summary>
public sealed class PracticeCardGridRenderer : ContentItemRenderer
{
    /// <summary>
    /// Three rows have two gaps between them: 2 * 84 + 72 + 2 * 12 = 264. Another row needs its
    /// height and one more gap here.
    /// </summary>
    public const float Height = 2 * PracticeCard.Height + QuizHeight + 2 * Gap;

    private const float Gap = 12;
    private const float QuizHeight = 72;
    // The chords are placeholders: the page replaces them by random ones that the learner knows.
    private const string QuizUrl = "practice/chordquiz/m1?chords=C,C,C&randomized_quiz=true";

    /// <summary>
    /// The position in this array is also the image index that Render passes to Setup, so the order
    /// decides which icon a card gets.
    /// </summary>
    private readonly SceneObject[] _practiceCards =
        [.. Enumerable.Range(0, 4).Select(static _ => PracticeCard.Build())];
    private readonly SceneObject _quiz = new("Random chord quiz")
    {
        new LayoutElement { Preferred = new(-1, QuizHeight) },
    };

    private PracticeCardGridRenderer() { }

    public static SceneObject Build()
    {
        PracticeCardGridRenderer grid = new();
        return new("Practice cards")
        {
            Anchored.Top(Height), new Group(), grid, new VerticalGroup { Spacing = Gap, ForceExpand = (true, false) },
            BuildRow(grid._practiceCards[..2]), BuildRow(grid._practiceCards[2..]), grid._quiz,
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        var cards = new PracticeCardsItem(json).Cards;
        for (var i = 0; i < _practiceCards.Length; i++)
        {
            // With three items, the fourth card is hidden; a fifth item would be ignored, as the
            // loop ends with the cards that exist. Setting the flag both ways brings a hidden card
            // back when a later item has more entries.
            _practiceCards[i].Active = i < cards.Count;
            if (i < cards.Count)
            {
                // Build returned the scene object, so the component that has Setup must be looked
                // up on it.
                _practiceCards[i].Get<PracticeCard>()?.Setup(cards[i].Title, cards[i].Subtitle, cards[i].Link, i);
            }
        }

        SetupRandomChordQuizButton();
    }

    public void SetupRandomChordQuizButton()
    {
        var (learned, missing) = (QuizChords.KnownCount, QuizChords.MinChords - QuizChords.KnownCount);
        // The count goes negative once the learner knows more chords than needed, so the test is
        // for zero or less. With exactly one chord missing, the quiz is locked and the text uses
        // the singular.
        var isOpen = missing <= 0;
        var colour = isOpen ? "text-primary" : "text-secondary";
        SceneObject button = new(isOpen ? "Open quiz" : "Locked quiz")
        {
            RectNode.Fill(), new RoundedImage
            {
                Radius = Cards.Radius, Colour = Theme.Colour(isOpen ? "yellow/100" : "surface-sunken"),
            },
            Parts.Icon(isOpen ? "quiz" : "lock", Anchored.Left(22, 28, 28), isOpen ? "yellow/700" : "grey/500"),
            Parts.Line("Random chord quiz", "Title 2", Anchored.Inside(70, 14, 16, 34)),
            Parts.Text(
                isOpen ? $"{learned} chords collected"
                    : $"Collect {missing} more {(missing == 1 ? "chord" : "chords")} to unlock",
                "Caption 1", Anchored.Inside(70, 38, 16, 12), colour),
        };
        // Only the open form gets a Button, so the locked one has no click handler and no focus
        // ring or hover shade.
        if (isOpen)
        {
            button.With(new Button { Clicked = { static () => RouterSingleton.PushUrl(QuizUrl) } })
                .With(new FocusRing { Radius = Cards.Radius }).With(new HoverShade { Radius = Cards.Radius });
        }

        // Replacing the children, not adding to them, keeps repeated calls from stacking buttons
        // on top of each other.
        _quiz.ReplaceChildren(button);
    }

    private static SceneObject BuildRow(IEnumerable<SceneObject> cards) => new SceneObject("Row")
    {
        new LayoutElement { Preferred = new(-1, PracticeCard.Height) },
        new HorizontalGroup { Spacing = Gap, ForceExpand = (true, true) },
    }.With(cards);
}
