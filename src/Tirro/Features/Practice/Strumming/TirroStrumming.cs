using Modules.Audio.Strumming;
using Orvo.Music.Strum;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Plays a strumming pattern with its sounds, and moves the hand, the video and the metronome with
/// it.</summary>
internal sealed class TirroStrumming : LifecycleBehaviour, IStrumming
{
    private const float AudioSourceVolume = 0.817f;

    /// <summary>The index of the stroke that is highlighted.</summary>
    private int _currentPosition;

    /// <summary>The index of the stroke that the hand makes. It begins half a stroke before the highlight.</summary>
    private int _handPosition;

    public required StrumIndicator StrumIndicator { get; init; }

    /// <summary>Shows the progress of the pattern.</summary>
    public required StrummingSliderMover SliderMover { get; init; }

    /// <summary>The strumming hand, if the page has one.</summary>
    public StrummingPicture? Picture { get; init; }

    /// <summary>The ukulele that plays the pattern. All other parts follow its tempo.</summary>
    public required Strumminator Strumminator { get; init; }

    /// <summary>Plays the clicks of the metronome.</summary>
    public required Strumminator ClickStrumminator { get; init; }

    public required StrumBackingTrackPlayer StrumBackingTrackPlayer { get; init; }

    /// <summary>The displays of the chord to hold, one on each picture.</summary>
    public IReadOnlyList<HeldChord> HeldChords { get; init; } = [];

    public TempoTrainerMetronome? Metronome { get; init; }

    public StrumVideo? Video { get; init; }

    public BackingTrackToggle? BackingTrackToggle { get; set; }

    /// <summary>Raised when a stroke of the pattern begins.</summary>
    public SceneEvent<StrokeType> OnStroke { get; } = new();

    public SceneEvent OnStrumStarted { get; } = [];

    public SceneEvent OnStrumPaused { get; } = [];

    public SceneEvent OnStrumStopped { get; } = [];

    public SceneEvent OnStrumTempoChanged { get; } = [];

    public IStrummingPattern? Pattern { get; private set; }

    public bool IsPlaying => Strumminator.IsPlaying;

    /// <summary>The current tempo, in beats a minute.</summary>
    public float Tempo => Strumminator.Tempo;

    private static IMutableObservable<List<StrumSoundType>> StrumSoundType =>
        CoreModelLocator.CoreModel.CursorStrumPracticeData().CursorStrumSoundType();

    /// <summary>The current beat of the pattern, as it is heard.</summary>
    private float Beat => Strumminator.Time / 60 * Tempo;

    private StrummingHand? Hand => Picture?.Hand;

    public void Init(StrummingPattern pattern)
    {
        Pattern = pattern;
        StrumIndicator.Init(pattern);
    }

    public void TogglePlayPause()
    {
        if (IsPlaying)
            Pause();
        else
            Play();
    }

    public void Play()
    {
        if (IsPlaying || Pattern is null)
            return;
        // The first stroke always lights up.
        _currentPosition = -1;
        _handPosition = -1;
        Hand?.Reset();
        Strumminator.Play();
        ClickStrumminator.Play();
        StrumBackingTrackPlayer.Play(Tempo);
        OnStrumStarted.Raise();
        Video?.Play(Tempo, 0, Pattern);
        Metronome?.StartMetronome(Tempo);
    }

    public void Pause()
    {
        if (!IsPlaying)
            return;
        StopAll();
        OnStrumPaused.Raise();
    }

    /// <summary>Stops the pattern when the learner continues to something else. That is reported as another event than
    /// a pause.</summary>
    public void Stop()
    {
        if (!IsPlaying)
            return;
        StopAll();
        OnStrumStopped.Raise();
    }

    public void SetTempo(float tempo01)
    {
        ChangeTempo(tempo01);
        OnStrumTempoChanged.Raise();
    }

    /// <summary>Changes the tempo and keeps the beat. It raises no event, so it also serves while a pattern is
    /// opened.</summary>
    internal void ChangeTempo(float tempo01)
    {
        var beat = Beat;
        Strumminator.ChangeTempo(tempo01);
        ClickStrumminator.ChangeTempo(tempo01);
        if (IsPlaying && Pattern is { } pattern)
        {
            SyncBackingTrack(beat);
            Video?.Play(Tempo, BeatWhenHeard(beat), pattern);
        }

        Metronome?.SetBpm(Tempo);
    }

    public void OnOrientationChanged(bool isPortrait) => Hand?.OnOrientationChanged(isPortrait);

    /// <summary>Maps a value linearly from one range to another.</summary>
    public static float Map(float value, float fromLow, float fromHigh, float toLow, float toHigh) =>
        (value - fromLow) * (toHigh - toLow) / (fromHigh - fromLow) + toLow;

    public void SetMetronome(bool isOn) => SetSound(Model.StrumSoundType.Metronome, isOn);

    public void SetExampleUke(bool isOn) => SetSound(Model.StrumSoundType.ExampleUke, isOn);

    public void SetBackingTrack(bool isOn) => SetSound(Model.StrumSoundType.BackingTrack, isOn);

    public void AddStrumType(StrumSoundType type) =>
        StrumSoundType.Swap(types => types.Contains(type) ? types : [.. types, type]);

    public void RemoveStrumType(StrumSoundType type) =>
        StrumSoundType.Swap(types => types.Contains(type) ? [.. types.Where(other => other != type)] : types);

    /// <summary>Returns the beat at which a video has to start so that its picture fits what is heard. A video waits
    /// for its own sound, which is heard after the mixer's latency.</summary>
    private double BeatWhenHeard(double beat) => beat + Stage.Running.Mixer.LatencySeconds * Tempo / 60;

    protected override void StartStep()
    {
        SubscribeWhileEnabled(StrumSoundType, SetAudioSource);
        StrumBackingTrackPlayer.Loaded.AddListener(() =>
        {
            if (IsPlaying)
                SyncBackingTrack(Beat);
        });
        Video?.Loaded.AddListener(() =>
        {
            if (IsPlaying && Pattern is { } pattern)
                Video.Play(Tempo, BeatWhenHeard(Beat), pattern);
        });
    }

    protected override void UpdateStep()
    {
        if (!IsPlaying || Pattern is not { } pattern)
            return;
        // The picture stays for a whole frame, so it shows the middle of that time, and is at most half a frame off.
        var seconds = Strumminator.Time + Stage.Running.Clock.Delta / 2;
        var strokes = pattern.Strokes.Count;
        var position = PositionAt(seconds, Tempo, pattern);
        if ((int)position != _currentPosition)
        {
            _currentPosition = (int)position;
            StrumIndicator.UpdatePosition(_currentPosition);
            ShowChord(Strumminator.ChordIndexAt(seconds));
            Picture?.Show(StrumIndicator.CurrentStrumType, _currentPosition % 2 == 0);
            OnStroke.Raise(StrumIndicator.CurrentStrumType);
        }

        SliderMover.SetProgress(position / strokes);
        Metronome?.Swing(seconds / 60 * Tempo);
        // The hand turns halfway between two strokes, so that it passes the strings when they sound.
        var swing = (position + 0.5f) % strokes;
        if ((int)swing != _handPosition)
        {
            _handPosition = (int)swing;
            Hand?.Stroke(_handPosition);
        }

        Hand?.Tick(swing - _handPosition, GetStruckDirection(pattern.Strokes[_handPosition].Type, _handPosition));
    }

    protected override void DisableStep()
    {
        Pause();
        base.DisableStep();
    }

    /// <summary>Returns the position in the pattern, in strokes.</summary>
    internal static float PositionAt(float seconds, float tempo, IStrummingPattern pattern) =>
        Map(seconds / 60 * tempo % pattern.Duration, 0, pattern.Duration, 0, pattern.Strokes.Count);

    /// <summary>Returns the direction in which a stroke lets the strings ring; <see cref="StrokeType.None"/> for muted
    /// and missing strokes.</summary>
    private static StrokeType GetStruckDirection(StrokeType stroke, int position) =>
        stroke is StrokeType.None or StrokeType.Invisible or StrokeType.Muted ? StrokeType.None
        : position % 2 == 0 ? StrokeType.Downstroke : StrokeType.Upstroke;

    private void SetSound(StrumSoundType type, bool isOn)
    {
        if (isOn)
            AddStrumType(type);
        else
            RemoveStrumType(type);
    }

    private void SetAudioSource(List<StrumSoundType> types)
    {
        Strumminator.Aud.Volume = VolumeOf(Model.StrumSoundType.ExampleUke);
        ClickStrumminator.Aud.Volume = VolumeOf(Model.StrumSoundType.Metronome);
        StrumBackingTrackPlayer.SetVolume(VolumeOf(Model.StrumSoundType.BackingTrack));
        BackingTrackToggle?.UpdateToggle(types);

        float VolumeOf(StrumSoundType type) => types.Contains(type) ? AudioSourceVolume : 0;
    }

    private void SyncBackingTrack(float beat) => StrumBackingTrackPlayer.SyncTo(Tempo, beat, Pattern?.Duration ?? 1);

    private void ShowChord(int chordIndex)
    {
        foreach (var held in HeldChords)
            held.Show(Strumminator.PlayedChords, chordIndex);
    }

    private void StopAll()
    {
        Hand?.Reset();
        ShowChord(0);
        SliderMover.SetProgress(0);
        Strumminator.Stop();
        ClickStrumminator.Stop();
        StrumBackingTrackPlayer.Stop();
        Video?.Pause();
        Metronome?.StopMetronome();
    }
}
