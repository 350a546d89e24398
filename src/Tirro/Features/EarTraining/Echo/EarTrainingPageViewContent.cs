using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

using Orvo.Core;

/// <summary>Tunes to play back, on a page of their own. A few slides tell how it goes, and then the first lesson
/// begins.</summary>
internal sealed class EchoPage : Behaviour
{
    public const string Address = EarTrainingFeature.Address + "echo/";

    private const float Footer = 88;

    private static readonly (string Icon, string Title, string Text)[] Welcome =
    [
        ("headphones", "Hear a tune", "It is short, and you may hear it as often as you like."),
        ("ear", "Keep it", "Let it go on in your head for a moment. That is what trains your ear."),
        ("microphone", "Then it is your turn",
            "On your ukulele or with your voice, high or low. The microphone listens."),
    ];

    private readonly IAssetProvider _assets;
    private readonly EarTrainingLessonView _lesson = new(RouterSingleton.GoBack);
    private readonly DotProgressIndicator _progress = new(Place.Bottom(24, Footer));
    private readonly SwipeSlidesCollection _slides;
    private readonly SceneObject _onboarding, _next;
    private Task<MelodyCatalog>? _melodies;

    private EchoPage(IAssetProvider assets)
    {
        _assets = assets;
        _slides = new(Place.Inside(0, PageFrame.TitleHeight, 0, Footer + 24), [.. Welcome.Select(Slide)]);
        _next = Buttons.Secondary("Next", _slides.NextSlide, Place.Middle(120, Buttons.Height));
        var start = Buttons.Primary(
            "Let's play", () => StartLesson1().LogErrors(), Place.Middle(200, Buttons.Height));
        start.Get<LayoutElement>()?.Flexible = new(1, -1);
        _onboarding = new("Welcome")
        {
            RectNode.Fill(), _slides.Object, _progress.Object,
            new SceneObject("Start")
            {
                Place.Bottom(Buttons.Height, 20), new HorizontalGroup { Spacing = 10 }, new ReadingWidth { Top = 0 },
                _next, start,
            },
        };
        _ = new SceneObject("Play it back")
        {
            RectNode.Fill(), this, PageFrame.Ground(), PageFrame.TitleBar("Play it back", RouterSingleton.GoBack),
            _onboarding, _lesson.Object,
        };
    }

    public static PageEntry EntryWith(IAssetProvider assets) =>
        new(Address.TrimEnd('/'), "Play it back", () => new EchoPage(assets).Object);

    /// <summary>While the learner reads, the tunes get ready.</summary>
    protected override void EnableStep()
    {
        (_onboarding.Active, _lesson.Object.Active) = (true, false);
        _slides.SlideTo(0);
        _melodies = Prepare();
    }

    protected override void DisableStep() => _lesson.Object.Active = false;

    private async Task<MelodyCatalog> Prepare()
    {
        await SamplerFiles.Register(_assets, new EarTrainingSceneData(_assets).SamplersJsonUrl);
        return await MelodyCatalog.Render();
    }

    private async Task StartLesson1()
    {
        MelodyCatalog melodies;
        try
        {
            melodies = await (_melodies ??= Prepare());
        }
        catch (Exception error) when (Exists)
        {
            Log.Error(error);
            _melodies = null;
            if (ActiveAndEnabled)
                await MessagePopup.Show("No tunes yet", "They didn't arrive. Try again in a moment.", "OK");
            return;
        }

        if (!Exists || !ActiveAndEnabled)
            return;
        (_onboarding.Active, _lesson.Object.Active) = (false, true);
        _lesson.StartLesson(EchoLesson.Lesson1_PitchRetention(melodies, MelodyCatalog.Ids));
    }

    private EarTrainingSlide Slide((string Icon, string Title, string Text) page, int index) => new(new(page.Title)
    {
        new VerticalGroup { Spacing = 20, ForceExpand = (true, false) }, new ReadingWidth { Top = 40 },
        new SceneObject("Art")
        {
            new LayoutElement { Preferred = new(-1, 120) },
            Parts.Icon(page.Icon, Place.Middle(72, 72), "violet/400"),
        },
        new SceneObject("Title") { Parts.Label(page.Title, "Heading 1", null, HorizontalAlignment.Center) },
        new SceneObject("Text") { Parts.Label(page.Text, "Body 1", null, HorizontalAlignment.Center) },
    })
    {
        SlidedInto =
        {
            () =>
            {
                _progress.SetValue(new(Welcome.Length, index));
                _next.Active = index + 1 < Welcome.Length;
            },
        },
    };
}
