using Modules.Audio.Tuner;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Music.Instrument;
using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

using Orvo.Core;

/// Looks chords up: by root and type, among those for beginners, or among the learner's favourites.
public sealed partial class ChordLibraryPageViewContent : ChordLibraryPageLink.Content
{
    /// A list is seen for a moment before its first chord is taken.
    private const float SwapDelay = 0.1f;

    private string _currentChordBase = "C";
    private StringInstrumentDefinition? _loading;

    public IMutableObservable<List<string>> FavouriteChords => field ??= Library.CursorFavouriteChords();

    public IMutableObservable<string> SelectedChord => field ??= Library.CursorSelectedChord();

    public IMutableObservable<ChordLibraryDropdownType> DropdownType => field ??= Library.CursorDropdownType();

    private static IMutableObservable<ChordLibraryData> Library => CoreModelLocator.CoreModel.CursorChordLibraryData();

    public void SelectType() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Type);

    public void SelectBeginnerChords() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Beginner);

    public void SelectFavourites() => DropdownType.Swap(static _ => ChordLibraryDropdownType.Favorites);

    /// Shows this chord among all types of its root.
    public void ResetChordLibrarySelectionTo(string chord)
    {
        _currentChordBase = ChordNames.RootOf(chord);
        SelectedChord.Swap(_ => chord);
        if (DropdownType.Value == ChordLibraryDropdownType.Type)
            SelectDropdownType(ChordLibraryDropdownType.Type);
        else
            SelectType();
    }

    public void AddFavouriteChord()
    {
        var chord = SelectedChord.Value;
        FavouriteChords.Swap(
            chords => chords.Contains(chord) ? chords : [.. chords, chord],
            () => SceneData.OnFavoriteAdded.Raise(chord));
    }

    public void RemoveFavouriteChord()
    {
        var chord = SelectedChord.Value;
        FavouriteChords.Swap(
            chords => [.. chords.Where(other => other != chord)], () => SceneData.OnFavoriteRemoved.Raise(chord));
    }

    /// What the learner chooses meanwhile stands.
    public IEnumerator<Wait> DelayedSwapChord(string chord)
    {
        var before = SelectedChord.Value;
        yield return Wait.Seconds(SwapDelay);
        SelectedChord.Swap(present => present == before ? chord : present);
    }

    protected override void StartStep()
    {
        base.StartStep();
        Begin().LogErrors();
    }

    private async Task Begin()
    {
        await CoreModelLocator.CoreModel.WaitFor(static model => model.ProfileLoaded);
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(ChordLibraryPageViewContent));
        if (!Exists)
            return;
        SubscribeUntilDestroy(
            CoreModelLocator.CoreModel.CursorInstrumentDefinitionData(),
            instrument => LoadChords(configuration, instrument.UkuleleTuning).LogErrors());
        SubscribeUntilDestroy(CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded(), _ => DrawAnew());
        if (LayoutManager.Instance is { } manager)
            SubscribeUntilDestroy(manager.Orientation, ShowLayout);
        SubscribeWhileEnabled(SelectedChord, SelectChord);
        SubscribeWhileEnabled(FavouriteChords, ShowFavourites);
        SubscribeWhileEnabled(DropdownType, SelectDropdownType);
    }

    /// Of two tunings chosen one after the other the last one counts.
    private async Task LoadChords(IContentConfiguration configuration, TuningType tuning)
    {
        StringInstrumentDefinition chords = new();
        _loading = chords;
        await chords.Begin(configuration.InstrumentStringDefinitions(tuning));
        if (!Exists || _loading != chords)
            return;
        Fretboard.FretboardFingering = chords;
        var names = configuration.TunerDefinition(tuning).StringLabels;
        for (var i = 0; i < names.Count; i++)
            Fretboard.SetBottomStringLabel(names.Count - 1 - i, names[i]);
        DrawAnew();
    }

    private void SelectChord(string? chord)
    {
        SceneData.OnSelectChord.Raise(chord);
        _currentChordBase = ChordNames.RootOf(chord);
        ShowRoots();
        RefreshChordView();
    }

    private void ShowFavourites(List<string> _)
    {
        if (DropdownType.Value == ChordLibraryDropdownType.Favorites)
            SelectDropdownType(ChordLibraryDropdownType.Favorites);
        else
            RefreshChordView();
    }

    private void SelectDropdownType(ChordLibraryDropdownType type)
    {
        switch (type)
        {
            case ChordLibraryDropdownType.Type:
                Offer(OfferedChords.OfRoot(_currentChordBase));
                break;
            case ChordLibraryDropdownType.Beginner:
                Offer(OfferedChords.Beginner);
                break;
            case ChordLibraryDropdownType.Favorites when FavouriteChords.Value.Count == 0:
                DropdownType.Swap(static _ => ChordLibraryDropdownType.FavoritesDisabled);
                return;
            case ChordLibraryDropdownType.Favorites:
                Offer(FavouriteChords.Value);
                break;
            case ChordLibraryDropdownType.FavoritesDisabled:
                Offer([]);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(type));
        }

        ShowKind(type);
        RefreshChordView();
    }

    /// A chord that is among them stays the chosen one.
    private void Offer(IReadOnlyList<string> chords)
    {
        _activeDropdownOptions = chords;
        FillList();
        if (chords.Count > 0 && !chords.Contains(SelectedChord.Value))
            StartRoutine(DelayedSwapChord(chords[0]));
    }
}
