using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

using Orvo.Core;

/// Tunes to play back, on a page of their own.
internal sealed class EchoPage : Behaviour
{
    public const string Address = EarTrainingFeature.Address + "echo/";

    private readonly IAssetProvider _assets;
    private readonly EarTrainingLessonView _lesson = new(RouterSingleton.GoBack);

    private EchoPage(IAssetProvider assets)
    {
        _assets = assets;
        _ = new SceneObject("Play it back")
        {
            RectNode.Fill(), this, PageFrame.Ground(), PageFrame.TitleBar("Play it back", RouterSingleton.GoBack),
            _lesson.Object,
        };
    }

    public static PageEntry EntryWith(IAssetProvider assets) =>
        new(Address.TrimEnd('/'), "Play it back", () => new EchoPage(assets).Object);

    /// From the first tune, each time that the page is opened.
    protected override void EnableStep() => Begin().LogErrors();

    protected override void DisableStep() => _lesson.Object.Active = false;

    private async Task Begin()
    {
        await SamplerFiles.Register(_assets, new EarTrainingSceneData(_assets).SamplersJsonUrl);
        var melodies = await MelodyCatalog.Render();
        if (!Exists || !ActiveAndEnabled)
            return;
        _lesson.Object.Active = true;
        _lesson.StartLesson(EchoLesson.Lesson1_PitchRetention(melodies, MelodyCatalog.Ids));
    }
}
