using System.Web;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.VideoLessons;

/// <summary>Shows a button for each chord, and raises an event when one is chosen.</summary>
public sealed class TirroChordButtonHandler : Behaviour
{
    /// <summary>The parameter that names the current chord.</summary>
    private const string Current = "current";

    private readonly List<TirroChordButton> _buttons = [];
    private IReadOnlyList<ChordInfo> _currentInfos = [];

    public required Template<TirroChordButton> ButtonPrefab { get; init; }

    public required SceneObject Grid { get; init; }

    public EngineEventWithString ChordSelected { get; init; } = new();

    public ChordInfoProvider Provider { get; set; } = new();

    public int ButtonCount => _buttons.Count;

    /// <summary>Shows one button for each different chord.</summary>
    public void ShowButtons(IEnumerable<string> chords)
    {
        foreach (var button in _buttons)
            button.Object.Destroy();
        _buttons.Clear();
        _currentInfos =
            [.. FetchChordInfos(chords).Where(static info => !string.IsNullOrEmpty(info.chordName)).Distinct()];
        foreach (var _ in _currentInfos)
        {
            var button = ButtonPrefab.Make(Grid);
            button.ButtonClicked.AddListener(HandleClicked);
            _buttons.Add(button);
        }

        Refresh();
    }

    public void SelectFirst() => _buttons.FirstOrDefault()?.OnClicked();

    public void HandleClicked(ChordInfo info) => ChordSelected.Raise(info.chordName);

    /// <summary>Marks the button of a chord and returns its video, if it has one. The videos only fit the standard
    /// tuning, with a high or a low G.</summary>
    public ChordInfo GetCurrentChordInfo(string chord)
    {
        var tuning = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;
        var info = tuning is TuningType.Standard or TuningType.LowG
            ? _currentInfos.FirstOrDefault(candidate => candidate.chordName == chord) : default;
        Refresh();
        _buttons.Find(button => button.ChordName == chord)?.SetSelected();
        return info.chordName is null ? new(chord) : info;
    }

    /// <summary>Returns the chords with their videos, where there are any.</summary>
    public IEnumerable<ChordInfo> FetchChordInfos(IEnumerable<string> chords) =>
        chords.Select(chord => Provider.GetChordInfo(chord) is { chordName: not null } info ? info : new(chord));

    /// <summary>Returns the chords of entries such as "current=Am". Other entries are ignored.</summary>
    public IEnumerable<ChordInfo> FetchCurrent(IEnumerable<string> entries) => entries
        .Where(static entry => entry.StartsWith(Current + "=", StringComparison.Ordinal))
        .Select(entry => Provider.GetChordInfo(entry[(Current.Length + 1)..]));

    /// <summary>Finds the visible chord that a query names, by its full name or by one letter after the first
    /// "=".</summary>
    /// <exception cref="KeyNotFoundException">That chord isn't visible.</exception>
    public ChordInfo GetInfo(string query)
    {
        var name = HttpUtility.ParseQueryString(query)[Current];
        if (string.IsNullOrWhiteSpace(name))
            name = query.Split('=', 2) is [_, [var first, ..]] ? $"{first}" : "";
        foreach (var info in _currentInfos)
        {
            if (info.chordName == name)
                return info;
        }

        throw new KeyNotFoundException($"Chord key {name} not found");
    }

    private void Refresh()
    {
        for (var i = 0; i < _buttons.Count; i++)
            _buttons[i].SetDetails(_currentInfos[i]);
    }
}
