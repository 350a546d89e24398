/*
 * Keeps the cards in step with the stored tuning. StartStep derives an observable of the tuning
 * alone, makes a card for each one offered and then subscribes ShowSelection. A tap only writes to
 * that observable; the marks follow from the subscription, so a change from elsewhere shows in the
 * same way. Until StartStep has run, SelectedTuning, SelectTuning and Close throw.
 */
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>The cards from which the learner chooses a tuning. A tap takes effect at once.</summary>
public sealed class UkuleleSettingsViewContent : UkuleleSettingsLink.Content
{
    private readonly List<TuningCard> _cards = [];
    private IMutableObservable<TuningType>? _selectedTuning;
    /// <summary>
    /// The tuning at the time the page began; Close compares it with the current one.
    /// </summary>
    private TuningType _initialTuning;

    public required UkuleleModel AllTunings { get; init; }

    public required SceneObject CardParent { get; init; }

    public required Template<TuningCard> CardPrefab { get; init; }

    public SceneEvent<TuningType> OnSelectedTuning { get; init; } = new();

    /// <summary>Raised with a message that confirms the choice.</summary>
    public SceneEvent<string> OnUserSelectedTuning { get; init; } = new();

    public TuningType SelectedTuning => TuningObservable.Value;

    private IMutableObservable<TuningType> TuningObservable =>
        _selectedTuning ?? throw new InvalidOperationException("The page for choosing a tuning has not begun.");

    public static void OpenUrl(string url) => RouterSingleton.PushUrl(url);

    public void SelectTuning(TuningType type)
    {
        TuningObservable.Swap(_ => type);
        // Raised on each tap, even on the card that is already selected.
        OnUserSelectedTuning.Raise(type switch
        {
            TuningType.Standard => "Standard Mode set!",
            TuningType.LowG => "Low G Tuning mode set!",
            TuningType.D => "D Tuning mode set!",
            _ => "Baritone Mode set!",
        });
    }

    /// <summary>Leaves the page. After a change to or from the baritone it goes back itself; otherwise the listeners of
    /// <see cref="UkuleleSettingsPageEvents.OnClose"/> do.</summary>
    public void Close()
    {
        // Reads as (now baritone) != (baritone at first), so it holds when exactly one of the two
        // is. Standard to Baritone goes back here; Standard to LowG raises OnClose.
        if (SelectedTuning == TuningType.Baritone != (_initialTuning == TuningType.Baritone))
            RouterSingleton.GoBack();
        else
            SceneData.OnClose.Raise();
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<UkuleleSettingsViewModelData> ?? this;
        _selectedTuning = view.CursorGetSet(
            static v => v.TuningType, static (_, type) => new UkuleleSettingsViewModelData(type));
        // Needs _selectedTuning, which the getter reads, and must come before any choice is made.
        _initialTuning = SelectedTuning;
        foreach (var tuning in AllTunings.ukuleleTunings)
            _cards.Add(MakeCard(tuning));
        // Comes after the cards are made, since ShowSelection can only mark cards that are in the
        // list.
        SubscribeUntilDestroy(_selectedTuning, ShowSelection);
    }

    private TuningCard MakeCard(UkuleleTuning tuning)
    {
        var card = CardPrefab.Make(CardParent);
        card.Init(tuning, this);
        return card;
    }

    private void ShowSelection(TuningType type)
    {
        foreach (var card in _cards)
        {
            if (card.TuningType == type)
            {
                card.Select();
                // Raised only for a tuning that has a card.
                OnSelectedTuning.Raise(type);
            }
            else
            {
                card.Deselect();
            }
        }

        // The stored tuning may no longer be offered.
        if (_cards.Count > 0 && _cards.TrueForAll(card => card.TuningType != type))
            TuningObservable.Swap(_ => _cards[0].TuningType);
        SceneData.OnInstrumentTuningChanged.Raise(type);
    }
}
