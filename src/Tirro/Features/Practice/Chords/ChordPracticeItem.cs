using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Tune;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A chord to play or to recognise: how it is taken, how it sounds, and the way to its video. It may stand for
/// several that follow one another.</summary>
internal sealed class ChordPracticeItem
{
    private const float LargeScale = 1.1f;
    private const float ScaleTime = 0.2f;

    private IReadOnlyList<string> _chords = [];
    private int _ballIndex;

    public required SceneObject Object { get; init; }

    public required TirroFretboard Fretboard { get; init; }

    public PracticeBalls? Balls { get; init; }

    public TextLabel? Title { get; init; }

    /// <summary>Around the card while its chord is to be played.</summary>
    public SceneObject? Frame { get; init; }

    public SceneObject? ShowVideoButton { get; init; }

    public SceneObject? ChordReferenceAudioButton { get; init; }

    public ChordPracticePlayer? Player { get; init; }

    public string CurrentChord => _chords[_ballIndex];

    private PracticeBall? CurrentBall => Balls?[_ballIndex];

    /// <param name="chords">To be played one after the other.</param>
    /// <param name="table">How they are taken.</param>
    /// <param name="done">Those that were played before.</param>
    public void SetContent(IReadOnlyList<string> chords, IStringInstrumentDefinition table, int done = 0)
    {
        if (chords.Count == 0)
            return;
        if (Fretboard.FretboardFingering != table)
        {
            Player?.SetInstrument(table);
            // The same chord may lie elsewhere.
            Fretboard.SetChord(null, false);
            Fretboard.FretboardFingering = table;
            for (var i = 0; i < Fretboard.BottomStringLabelList.Count; i++)
                Fretboard.SetBottomStringLabel(i, NoteNames.LetterOf(table.PitchForFretOnString(i, 0)));
        }

        _chords = chords;
        Balls?.CreateChordBalls(chords);
        DoScaleAnim(false);
        for (var i = 0; i < done; i++)
            Balls?[i].RunCompleteAnimation();
        SetNextChord(done);
    }

    public void SetNextChord(int index)
    {
        if (index >= _chords.Count)
            return;
        _ballIndex = index;
        Balls?.GoTo(index);
        Fretboard.SetChord(CurrentChord, true);
        Title?.Text = ChordNames.Say(CurrentChord);
        ChordReferenceAudioButton?.Active = Player?.HasChord(CurrentChord) == true;
        SetShowVideoButton();
    }

    public void CompleteChord(bool isPlayed)
    {
        if (isPlayed)
            CurrentBall?.RunCompleteAnimation();
        DoScaleAnim(false);
    }

    public void ResetAnim() => CurrentBall?.RescindCompleteAnimation();

    public void SetCompletenessAnim(float completeness) => CurrentBall?.SetCompletenessAnimation(completeness);

    public void DoScaleAnim(bool large)
    {
        Frame?.Active = large;
        Stage.Running.Tweens.Kill(Fretboard.Rect);
        Fretboard.Rect.TweenScale(large ? LargeScale : 1, ScaleTime);
        if (large)
            Fretboard.Pulse();
    }

    /// <summary>The button may be there before the chords.</summary>
    public void PlayChordSound()
    {
        if (_chords.Count > 0)
            Player?.PlayChord(CurrentChord);
    }

    public void ShowChordVideo() => RouterSingleton.PushUrl(GetChordActivityNode(CurrentChord)["link"].AsText);

    /// <summary>The lessons may be there before the chords.</summary>
    public void SetShowVideoButton() =>
        ShowVideoButton?.Active = _chords.Count > 0 && GetChordActivityNode(CurrentChord).Exists;

    private static JsonNode GetChordActivityNode(string chord)
    {
        var isBaritone =
            CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone;
        return ActivityDataManager.Instance?.GetNodeWithKey($"learn/{(isBaritone ? "chord_bar" : "chord")}/{chord}")
            ?? JsonNode.Missing;
    }
}
