namespace Gallery;

/// Everything there is to see, one file for each.
public static class GalleryScenes
{
    public static readonly IReadOnlyList<GalleryScene> All =
    [
        new("home", HomeScene.Build),
        new("kit", KitScene.Build),
        new("parts", PartsScene.Build),
        new("frame", FrameScene.Build),
        new("sheet", SheetScene.Build),
        new("filter", FilterScene.Build),
        new("toast", ToastScene.Build),
        new("tips", TipsScene.Build),
        new("text", TextScene.Build),
        new("type", TypeScene.Build),
        new("title", TitleScene.Build),
        new("rows", RowsScene.Build),
        new("list", ListScene.Build),
        new("picker", PickerScene.Build),
        new("tabs", TabsScene.Build),
        new("panels", PanelsScene.Build),
        new("magnets", MagnetsScene.Build),
        new("wiring", WiringScene.Build),
        new("controls", ControlsScene.Build),
        new("choices", ChoicesScene.Build),
        new("gestures", GesturesScene.Build),
        new("layout", LayoutScene.Build),
        new("shapes", ShapesScene.Build),
        new("lines", LinesScene.Build),
        new("images", ImagesScene.Build),
        new("tiles", TilesScene.Build),
        new("background", BackgroundScene.Build),
        new("effects", EffectsScene.Build),
        new("crowd", CrowdScene.Build),
        new("tweens", TweensScene.Build),
        new("pages", PagesScene.Build),
        new("carousel", CarouselScene.Build),
        new("question", QuestionScene.Build),
        new("popup", PopupScene.Build),
        new("queue", QueueScene.Build),
        new("sound", SoundScene.Build),
        new("catalogue", CatalogueScene.Build),
        new("song-controls", SongControlsScene.Build),
        new("chords", ChordsScene.Build),
        new("song", SongScene.Build),
        new("plain-song", PlainSongScene.Build),
        new("strumming", StrummingScene.Build),
        new("chord-buttons", ChordButtonsScene.Build),
        new("ear", EarScene.Build),
        new("flashcards", FlashcardsScene.Build),
        new("judge", JudgeScene.Build),
        new("tuner", TunerScene.Build),
        new("tutorial", TutorialScene.Build),
        new("versions", VersionsScene.Build),
        new("video", VideoScene.Build),
        new("lesson", LessonScene.Build),
        new("machine", MachineScene.Build),
    ];

    public static GalleryScene Find(string name) =>
        All.FirstOrDefault(s => s.Name == name) ?? throw new ArgumentException($"There is no scene \"{name}\".");
}
