using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Tuner;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The card of a chord to play or to recognise, with its diagram, its sound and a link to its video. It can
/// show several chords, one after the other.</summary>
internal sealed class ChordPracticeItem
{
    private const float LargeScale = 1.1f;
    private const float ScaleSeconds = 0.2f;

    private IReadOnlyList<string> _chords = [];
    private int _ballIndex;

    public required SceneObject Object { get; init; }

    public required TirroFretboard Fretboard { get; init; }

    public PracticeBalls? Balls { get; init; }

    public TextLabel? Title { get; init; }

    /// <summary>The frame around the card while its chord is expected.</summary>
    public SceneObject? Frame { get; init; }

    public SceneObject? ShowVideoButton { get; init; }

    public SceneObject? ChordReferenceAudioButton { get; init; }

    public ChordPracticePlayer? Player { get; init; }

    public string CurrentChord => _chords[_ballIndex];

    private PracticeBall? CurrentBall => Balls?[_ballIndex];

    /// <summary>Sets the chords to show.</summary>
    /// <param name="chords">Played in this order.</param>
    /// <param name="instrument">The fingerings.</param>
    /// <param name="playedCount">The number of chords that were already played.</param>
    public void SetContent(IReadOnlyList<string> chords, IStringInstrumentDefinition instrument, int playedCount = 0)
    {
        if (chords.Count == 0)
            return;
        if (Fretboard.FretboardFingering != instrument)
        {
            Player?.SetInstrument(instrument);
            // The fingering of a chord may have changed with the tuning.
            Fretboard.SetChord(null, false);
            Fretboard.FretboardFingering = instrument;
            for (var i = 0; i < Fretboard.BottomStringLabelList.Count; i++)
                Fretboard.SetBottomStringLabel(i, NoteNames.LetterOf(instrument.PitchForFretOnString(i, 0)));
        }

        _chords = chords;
        Balls?.CreateChordBalls(chords);
        DoScaleAnim(false);
        for (var i = 0; i < playedCount; i++)
            Balls?[i].RunCompleteAnimation();
        SetNextChord(playedCount);
    }

    /// <summary>Shows the chord at an index of the content. It does nothing beyond the last one.</summary>
    public void SetNextChord(int index)
    {
        if (index >= _chords.Count)
            return;
        _ballIndex = index;
        Balls?.GoTo(index);
        Fretboard.SetChord(CurrentChord, true);
        Title?.Text = ChordNames.GetSpokenName(CurrentChord);
        ChordReferenceAudioButton?.Active = Player?.HasChord(CurrentChord) == true;
        SetShowVideoButton();
    }

    /// <summary>Ends the current chord. It only gets a check mark if it was played, not if it was skipped.</summary>
    public void CompleteChord(bool isPlayed)
    {
        if (isPlayed)
            CurrentBall?.RunCompleteAnimation();
        DoScaleAnim(false);
    }

    public void ResetAnim() => CurrentBall?.RescindCompleteAnimation();

    public void SetCompletenessAnim(float completeness) => CurrentBall?.SetCompletenessAnimation(completeness);

    /// <summary>Enlarges the diagram while its chord is expected.</summary>
    public void DoScaleAnim(bool large)
    {
        Frame?.Active = large;
        Stage.Running.Tweens.Kill(Fretboard.Rect);
        Fretboard.Rect.TweenScale(large ? LargeScale : 1, ScaleSeconds);
        if (large)
            Fretboard.Pulse();
    }

    /// <summary>Plays the sound of the current chord. It does nothing before <see cref="SetContent"/>.</summary>
    public void PlayChordSound()
    {
        if (_chords.Count > 0)
            Player?.PlayChord(CurrentChord);
    }

    /// <summary>Opens the lesson that teaches the current chord. It does nothing before <see
    /// cref="SetContent"/>.</summary>
    public void ShowChordVideo()
    {
        if (_chords.Count > 0)
            RouterSingleton.PushUrl(GetChordActivityNode(CurrentChord)["link"].AsText);
    }

    /// <summary>Shows the video button if the lessons have a video of the chord.</summary>
    public void SetShowVideoButton() =>
        ShowVideoButton?.Active = _chords.Count > 0 && GetChordActivityNode(CurrentChord).Exists;

    /// <summary>Finds the lesson that teaches the chord in a video.</summary>
    private static JsonNode GetChordActivityNode(string chord)
    {
        var isBaritone =
            CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone;
        return ActivityDataManager.Instance?.GetNodeWithKey($"learn/{(isBaritone ? "chord_bar" : "chord")}/{chord}")
            ?? JsonNode.Missing;
    }
}
