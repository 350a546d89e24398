/*
 * Builds the page and keeps it in step with the learner's choices. The selected chord, the
 * favourites and the kind of list live in the core model; choices are written there with Swap, and
 * the subscriptions made in SubscribeToModel react to them. A new kind goes to SelectDropdownType,
 * which fills the list and may select its first chord, and a new chord goes to SelectChord. Both
 * lead to RefreshChordView, which rereads the model and updates the card. Only the root, the
 * diagram or video state and a favourite just removed are kept in fields.
 */
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The content of the chord library: lets the learner find chords by root and type, among chords for
/// beginners, or among favourites, and shows the chosen one.</summary>
public sealed class ChordLibraryPageViewContent : ChordLibraryPageLink.Content
{
    private const float Height = 746;
    private const float HeightWithVideos = 804;

    /// <summary>The time before the first chord of a new list is selected.</summary>
    private const float SwapDelaySeconds = 0.1f;

    private readonly ChordSelector _selector;

    /// <summary>Switches between the diagram and the video of the chord.</summary>
    private readonly MultiToggle _states;

    /// <summary>Scrolls the page in portrait, if it doesn't fit.</summary>
    private readonly ScrollView _scroll;

    /// <summary>
    /// Follows each selected chord, so that changing from beginner chords or favourites to Type
    /// lists the types of the root seen last.
    /// </summary>
    private string _currentChordBase = "C";
    /// <summary>
    /// Its numeric value is also the selected index of _states, so the two are set together.
    /// </summary>
    private ChordLibraryState _libraryState;

    /// <summary>The chord that has just lost its heart, and its former index among the favourites. It stays in their
    /// list until another chord is chosen, so that a second tap brings back its heart.</summary>
    private (string Chord, int Index)? _removedFavourite;

    public ChordLibraryPageViewContent(bool hasVideos)
    {
        // Card is still null at this point, so the constructor of ChordSelector must not read it.
        // The tree below takes the selector's parts.
        _selector = new(this);
        Card = new(AddFavouriteChord, RemoveFavouriteChord);
        Card.Video.Controls.OnVideoEventReceived.AddListener(ReportVideo);
        var upright = Anchored.Top(Segments.Height, 744, PageFrame.Margin);
        // The labels must keep the order of ChordLibraryState, since Show compares the index with
        // the enum's value.
        var states = Segments.Build(["Diagram", "Video"], 0, Show, upright, ["chord-grid", "video"]).With(
            Responsive.Layouts(
                upright, Anchored.TopLeft(32, 212, 300, Segments.Height),
                Anchored.TopLeft(32, 212, 372, Segments.Height)));
        states.Active = hasVideos;
        _states = states.GetOrAdd<MultiToggle>();
        // The page is 804 - 746 = 58 taller when the toggle is shown.
        var contentRect = Anchored.Top(hasVideos ? HeightWithVideos : Height);
        _scroll = new() { Content = contentRect };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, PageFrame.Background(), PageFrame.TitleBar("Chord library", RouterSingleton.GoBack),
            Buttons.Icon("settings", ChordLibrarySettings.Show, Anchored.TopRight(8, 8, 44, 44), "text-primary"),
            new SceneObject("Scroll")
            {
                Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), new Mask { Outset = 4 }, _scroll,
                new SceneObject("Page content")
                {
                    contentRect, Responsive.Layouts(contentRect, RectNode.Fill()), _selector.Kinds, _selector.Roots,
                    _selector.List, Card.Object, states, _selector.Dropdown,
                },
            },
        };
    }

    public ChordCard Card { get; }

    /// <summary>
    /// Made on first use and then kept, so that reads, swaps and subscriptions share one cursor.
    /// </summary>
    public IMutableObservable<List<string>> FavouriteChords => field ??= Library.CursorFavouriteChords();

    public IMutableObservable<string> SelectedChord => field ??= Library.CursorSelectedChord();

    public IMutableObservable<ChordLibraryDropdownType> DropdownType => field ??= Library.CursorDropdownType();

    private static IMutableObservable<ChordLibraryData> Library => CoreModelLocator.CoreModel.CursorChordLibraryData();

    public void SelectType() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Type);

    public void SelectBeginnerChords() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Beginner);

    public void SelectFavourites() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Favorites);

    /// <summary>Selects a chord among all types of its root.</summary>
    public void ResetChordLibrarySelectionTo(string chord)
    {
        // Comes before the list is built, because SelectDropdownType takes the root from this
        // field.
        _currentChordBase = ChordNames.GetRoot(chord);
        SelectedChord.Swap(_ => chord);
        // If the kind is Type already, there is no change of kind to react to, so the list is
        // built directly. Otherwise the subscription to DropdownType builds it.
        if (DropdownType.Value == ChordLibraryDropdownType.Type)
            SelectDropdownType(ChordLibraryDropdownType.Type);
        else
            SelectType();
    }

    public void ShowChordDiagrams() => Show(ChordLibraryState.Diagram);

    public void ShowChordVideos() => Show(ChordLibraryState.Video);

    public void AddFavouriteChord()
    {
        var chord = SelectedChord.Value;
        // A chord that is a favourite already gives back the same list, so it can't be added
        // twice.
        FavouriteChords.Swap(
            chords => chords.Contains(chord) ? chords : InsertFavourite(chords, chord),
            () => SceneData.OnFavoriteAdded.Raise(chord));
    }

    public void RemoveFavouriteChord()
    {
        var chord = SelectedChord.Value;
        // Has to be noted before the Swap: afterwards the index is gone, and the list built in
        // response needs this field to keep the chord in its place.
        _removedFavourite = (chord, FavouriteChords.Value.IndexOf(chord));
        FavouriteChords.Swap(
            chords => [.. chords.Where(other => other != chord)], () => SceneData.OnFavoriteRemoved.Raise(chord));
    }

    /// <summary>Selects a chord after a moment, unless the learner chooses another one meanwhile.</summary>
    public IEnumerator<Wait> DelayedSwapChord(string chord)
    {
        // If C is selected when the wait begins and the learner taps F during it, the comparison
        // with C fails and F stays. Comparing inside the Swap uses the value at the time of
        // writing.
        var previous = SelectedChord.Value;
        yield return Wait.Seconds(SwapDelaySeconds);
        SelectedChord.Swap(current => current == previous ? chord : current);
    }

    protected override void StartStep()
    {
        base.StartStep();
        SubscribeToModel().LogErrors();
    }

    /// <summary>
    /// Takes the index from the toggle; anything other than the diagram's index means the video.
    /// </summary>
    private void Show(int state)
    {
        if (state == (int)ChordLibraryState.Diagram)
            ShowChordDiagrams();
        else
            ShowChordVideos();
    }

    private void Show(ChordLibraryState state)
    {
        _libraryState = state;
        // Needed when the state is set by ShowChordDiagrams or ShowChordVideos without a tap on
        // the toggle.
        _states.SelectedIndex = (int)state;
        RefreshChordView();
    }

    private async Task SubscribeToModel()
    {
        await CoreModelLocator.CoreModel.WaitFor(static model => model.ProfileLoaded);
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(ChordLibraryPageViewContent));
        // The page may have been destroyed during either wait, and then nothing may be subscribed
        // for it.
        if (!Exists)
            return;
        SubscribeUntilDestroy(
            CoreModelLocator.CoreModel.CursorInstrumentDefinitionData(),
            instrument => LoadChords(configuration, instrument.UkuleleTuning).LogErrors());
        SubscribeUntilDestroy(CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded(), _ => Redraw());
        if (LayoutManager.Instance is { } manager)
            SubscribeUntilDestroy(manager.Orientation, ShowLayout);
        SubscribeWhileEnabled(SelectedChord, SelectChord);
        SubscribeWhileEnabled(FavouriteChords, ShowFavourites);
        SubscribeWhileEnabled(DropdownType, type =>
        {
            // Must come before the list is built, or SelectDropdownType would put the removed
            // chord among the favourites again.
            _removedFavourite = null;
            SelectDropdownType(type);
        });
    }

    private async Task LoadChords(IContentConfiguration configuration, TuningType tuning)
    {
        // Without a result the fretboard keeps its fingerings. Exists is tested after the wait,
        // since the page can disappear while the chords are read.
        if (await configuration.ReadChordsIfCurrent(tuning) is not { } chords || !Exists)
            return;
        Card.Fretboard.FretboardFingering = chords;
        // With four labels, label 0 goes to string 3 and label 3 to string 0.
        var names = configuration.TunerDefinition(tuning).StringLabels;
        // The tuner lists the strings in the opposite order.
        for (var i = 0; i < names.Count; i++)
            Card.Fretboard.SetBottomStringLabel(names.Count - 1 - i, names[i]);
        Redraw();
    }

    private void SelectChord(string? chord)
    {
        SceneData.OnSelectChord.Raise(chord);
        _currentChordBase = ChordNames.GetRoot(chord);
        _selector.ShowRoot(DropdownType.Value, _currentChordBase);
        // Choosing another chord ends the stay of the one that lost its heart. The field is
        // cleared first, so that the favourites are listed without it. Either branch refreshes the
        // card for the new chord.
        if (_removedFavourite is { } removed && removed.Chord != chord)
        {
            _removedFavourite = null;
            ShowFavourites(FavouriteChords.Value);
        }
        else
        {
            RefreshChordView();
        }
    }

    private void ShowFavourites(List<string> favourites)
    {
        // Only the favourites' own list has to be rebuilt. From the disabled kind, a first
        // favourite switches back to Favorites, whose subscription fills the list; for the other
        // kinds only the hearts change.
        var type = DropdownType.Value;
        if (type == ChordLibraryDropdownType.Favorites)
            SelectDropdownType(type);
        else if (type == ChordLibraryDropdownType.FavoritesDisabled && favourites.Count > 0)
            SelectFavourites();
        else
            RefreshChordView();
    }

    /// <summary>Returns the favourites with one more. One that has just lost its heart returns to its former
    /// index.</summary>
    private List<string> InsertFavourite(List<string> favourites, string chord)
    {
        // With C and G left and F removed from index 1, the result is C, F, G. Any other chord
        // goes to the end.
        var index = _removedFavourite is { } removed && removed.Chord == chord ? removed.Index : favourites.Count;
        return [.. favourites.Take(index), chord, .. favourites.Skip(index)];
    }

    /// <summary>Lists the chords of a kind: all types of the chosen root, chords for beginners, or
    /// favourites.</summary>
    private void SelectDropdownType(ChordLibraryDropdownType type)
    {
        var favourites = FavouriteChords.Value;
        // Affects only the list on the screen, not the saved favourites. If the sole favourite F
        // loses its heart, the list still holds F, so the count is 1 and the page doesn't change
        // to FavoritesDisabled at once. The Contains test keeps F from being listed twice after a
        // second tap has restored it.
        if (_removedFavourite is { } removed && !favourites.Contains(removed.Chord))
            favourites = InsertFavourite(favourites, removed.Chord);
        switch (type)
        {
            case ChordLibraryDropdownType.Type:
                ShowChords(OfferedChords.OfRoot(_currentChordBase));
                break;
            case ChordLibraryDropdownType.Beginner:
                ShowChords(OfferedChords.Beginner);
                break;
            case ChordLibraryDropdownType.Favorites when favourites.Count == 0:
                // Only changes the kind and leaves; its subscription calls this method again with
                // FavoritesDisabled, which does the rest.
                DropdownType.Swap(static _ => ChordLibraryDropdownType.FavoritesDisabled);
                return;
            case ChordLibraryDropdownType.Favorites:
                ShowChords(favourites);
                break;
            case ChordLibraryDropdownType.FavoritesDisabled:
                // An empty list leaves the selected chord untouched, so it is still there when
                // another kind is chosen.
                ShowChords([]);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(type));
        }

        _selector.ShowKind(type, _currentChordBase);
        RefreshChordView();
    }

    /// <summary>Lists the chords. If the selected chord isn't among them, the first one is selected.</summary>
    private void ShowChords(IReadOnlyList<string> chords)
    {
        _selector.LoadDropDownOptions(chords);
        // The selection follows after the delay, so the refresh in SelectDropdownType still draws
        // the previous chord.
        if (chords.Count > 0 && !chords.Contains(SelectedChord.Value))
            StartRoutine(DelayedSwapChord(chords[0]));
    }

    private void ShowLayout(Orientations orientation)
    {
        var isPortrait = orientation == Orientations.Portrait;
        // Just one of the two is active, and both are filled by the same selector.
        _selector.Dropdown.Active = isPortrait;
        _selector.List.Active = !isPortrait;
        _scroll.Enabled = isPortrait;
        _scroll.NormalisedPosition = new(0, 1);
        RefreshChordView();
    }

    /// <summary>Draws the chord again, since its fingering has changed.</summary>
    private void Redraw()
    {
        // Clearing comes first because the chord's name is unchanged while its fingering or the
        // hand may differ. In the disabled kind nothing is drawn afterwards, so the fretboard
        // stays clear.
        Card.Fretboard.SetChord(null, false);
        RefreshChordView();
    }

    private void RefreshChordView()
    {
        var chord = SelectedChord.Value;
        var type = DropdownType.Value;
        var favourites = FavouriteChords.Value;
        var hasChords = type != ChordLibraryDropdownType.FavoritesDisabled;
        // The hearts follow the saved favourites, so a chord that was just removed shows an empty
        // heart while it is still listed.
        Card.ShowFavourites(
            isFavourite: favourites.Contains(chord),
            isOnlyFavourite: type == ChordLibraryDropdownType.Favorites && favourites.Count == 1,
            hasNoFavourites: !hasChords);
        _selector.Choose(chord);
        if (hasChords)
        {
            Card.Draw(chord);
        }
        else
        {
            // Sets the field and the toggle directly, since Show would call this method again
            // without end.
            _libraryState = ChordLibraryState.Diagram;
            _states.SelectedIndex = (int)_libraryState;
        }

        var isVideo = _libraryState == ChordLibraryState.Video;
        // In the diagram state the card gets the default instead of a video, whatever the chord
        // has.
        Card.ShowVideo(isVideo, isVideo ? FindVideo(chord) : default, SceneData.PlayVideoByDefault);
    }

    /// <summary>
    /// Standard tuning and low G share their videos; a tuning without any gives the default.
    /// </summary>
    private ChordInfo FindVideo(string chord) =>
        CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning switch
        {
            TuningType.Standard or TuningType.LowG => SceneData.ChordDatabase.GetChordInfo(chord),
            TuningType.Baritone => SceneData.ChordDatabaseBaritone.GetChordInfo(chord),
            _ => default,
        };

    private void ReportVideo(MediaEvent kind)
    {
        // The chord is read when the event arrives and appended to the page's address, as in
        // "chordlibrary/C".
        var chord = SelectedChord.Value;
        SceneData.OnVideoEventReceived.Raise(new("", ChordLibraryPage.PageUrl + chord, chord), kind);
    }
}
