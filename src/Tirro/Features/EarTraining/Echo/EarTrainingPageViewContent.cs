/*
 * Switches between the welcome slides and the lesson according to the page model. Loading the
 * instruments and rendering the tunes starts when the content is enabled, and the task is kept in
 * a field, so that the start button can wait for work already under way. StartLesson1 just sets
 * the model; ModelDidUpdate then calls ShowLesson1, which awaits the task, swaps the two pages and
 * starts the lesson. If loading fails, the model goes back to the welcome slides and a popup tells
 * the learner.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows a few slides that explain how tunes are played back, and then the first lesson.</summary>
internal sealed class EarTrainingPageViewContent : EarTrainingPageLink.Content
{
    /// <summary>
    /// Also used by BuildSlide to keep space free at the lower edge of each slide, so the two
    /// change together.
    /// </summary>
    private const float FooterHeight = 88;

    /// <summary>The distance from the middle of a large window down to the end of a slide's text.</summary>
    private const float LargeTextBottom = 44;

    /// <summary>
    /// The number of entries sets the number of dots and decides which slide is the last, so a
    /// slide can be added here alone.
    /// </summary>
    private static readonly (string Icon, TunePicture.NoteStyle Notes, string Title, string Text)[] WelcomeSlides =
    [
        ("headphones", TunePicture.NoteStyle.Heard, "Hear a tune",
            "It is short, and you may hear it as often as you like."),
        ("ear", TunePicture.NoteStyle.Imagined, "Keep it",
            "Let it go on in your head for a moment. That is what trains your ear."),
        ("microphone", TunePicture.NoteStyle.Played, "Then it is your turn",
            "On your ukulele or with your voice, high or low. The microphone listens."),
    ];

    private readonly EarTrainingLessonView _lesson1Page = new(RouterSingleton.GoBack);
    private readonly DotProgressIndicator _onboardingProgressIndicator = new(Anchored.Bottom(24, FooterHeight));
    private readonly SwipeSlidesCollection _onboardingSlides;
    private readonly SceneObject _onboardingPage;

    /// <summary>Leads to the next slide. Hidden on the last one.</summary>
    private readonly SceneObject _nextButton;
    /// <summary>
    /// Shared by EnableStep, which starts it, and ShowLesson1, which awaits it. It is null before
    /// the first start and after a failed attempt.
    /// </summary>
    private Task<MelodyCatalog>? _catalog;

    public EarTrainingPageViewContent()
    {
        _onboardingSlides = new(
            Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), [.. WelcomeSlides.Select(BuildSlide)]);
        _nextButton = Buttons.Secondary("Next", _onboardingSlides.NextSlide, Anchored.Middle(120, Buttons.Height));
        var start = Buttons.Primary("Let's play", StartLesson1, Anchored.Middle(200, Buttons.Height));
        start.Get<LayoutElement>()?.Flexible = new(1, -1);
        // Shows the first dot from the beginning, without waiting for a slide to raise SlidedInto.
        _onboardingProgressIndicator.SetValue(new(WelcomeSlides.Length, 0));
        var startRect = Anchored.Bottom(Buttons.Height, 20);
        var progress = _onboardingProgressIndicator.Object;
        progress.Add(Responsive.Layouts(progress.Rect, BelowText(24, 30), BelowText(24, LargeTextBottom)));
        _onboardingPage = new("Welcome")
        {
            RectNode.Fill(), PageFrame.TitleBar("Play it back"), _onboardingSlides.Object, progress,
            new SceneObject("Start")
            {
                startRect, Responsive.Layouts(
                    startRect, BelowText(Buttons.Height, 70), BelowText(Buttons.Height, LargeTextBottom + 40)),
                new HorizontalGroup { Spacing = 10 }, new ReadingWidth { Top = 0 }, new PageFooter(), _nextButton,
                start,
            },
        };
        // The new object becomes this component's Object.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, PageFrame.Background(), _onboardingPage, _lesson1Page.Object,
            PageFrame.TitleBar("", RouterSingleton.GoBack),
        };
    }

    /// <summary>Returns a position in the right half of a wide page, below the text of a slide.</summary>
    /// <param name="distance">The distance from the middle of the page down.</param>
    private static RectNode BelowText(float height, float distance) => new()
    {
        AnchorMin = new(0.5f), AnchorMax = new(1, 0.5f), Pivot = new(0.5f, 1), Position = new(0, -distance),
        SizeDelta = new(0, height),
    };

    public void StartLesson1() => SetValue(new(EchoPageSection.Lesson1));

    /// <summary>Prepares the tunes while the learner reads.</summary>
    protected override void EnableStep()
    {
        // Isn't awaited, so the slides can be read meanwhile. An error stays in the task until
        // ShowLesson1 awaits it.
        _catalog = Prepare();
        base.EnableStep();
    }

    protected override void ModelDidUpdate(EarTrainingPageViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        // Runs on without being awaited, so the welcome slides stay visible until the tunes are
        // ready. The default model has the page Onboarding, the first enum value, and so takes the
        // other branch.
        if (newValue.Page == EchoPageSection.Lesson1)
            ShowLesson1().LogErrors();
        else
            (_onboardingPage.Active, _lesson1Page.Object.Active) = (true, false);
    }

    private async Task<MelodyCatalog> Prepare()
    {
        // The instruments are registered before the tunes are rendered.
        await InstrumentLoader.Register(SceneData.PageAssets, SceneData.Url);
        return await MelodyCatalog.Render();
    }

    private async Task ShowLesson1()
    {
        MelodyCatalog melodies;
        try
        {
            // Reuses the task from EnableStep, whether it is still running or done, and starts a
            // new one just after a failure.
            _catalog ??= Prepare();
            melodies = await _catalog;
        }
        catch (Exception error) when (Exists)
        {
            Log.Error(error);
            // A failed task would throw the same error at each await, so it is dropped to let the
            // next press of the start button load again.
            _catalog = null;
            SetValue(default);
            await ModalPopup.Show(
                PopupFrame.Medal("ear"), "No tunes yet", "They didn't arrive. Try again in a moment.", "OK");
            return;
        }

        // The content may have been removed during the await, and then its objects must not be
        // touched. An error in that case skips the catch block and ends up in LogErrors.
        if (!Exists)
            return;
        _onboardingPage.Active = false;
        // The lesson page is created inactive and has to be activated here.
        _lesson1Page.Object.Active = true;
        _lesson1Page.StartLesson(new EarTrainingCourseInstaller(melodies).Lesson1_PitchRetention());
    }

    private EarTrainingSlide BuildSlide(
        (string Icon, TunePicture.NoteStyle Notes, string Title, string Text) page, int index) =>
        new(page.Title, Parts.Label(page.Text, "Body 1", null, HorizontalAlignment.Center),
            TunePicture.Build(page.Icon, page.Notes),
            // The buttons of the page stand here.
            new SceneObject("Space") { new LayoutElement { Preferred = new(-1, FooterHeight + 12) } })
        {
            SlidedInto =
            {
                () =>
                {
                    // Reads the fields when the slide is entered, not when it is built, because
                    // the constructor builds the slides before it assigns the button.
                    _onboardingProgressIndicator.SetValue(new(WelcomeSlides.Length, index));
                    // Of three slides, indexes 0 and 1 show the button and index 2 hides it.
                    // Swiping back shows it again.
                    _nextButton.Active = index + 1 < WelcomeSlides.Length;
                },
            },
        };
}
