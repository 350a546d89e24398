using Modules.Audio.Chords;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Practice;
using Tirro.Shell;
using Tirro.UI;
using Tirro.VideoLessons;

namespace Support.Walk;

/// <summary>Checks the pages for playing. The rules apply in every state.</summary>
internal sealed class PlayingRules
{
    /// <summary>The tolerance around a change of the chord, in measures.</summary>
    private const float NearChange = 0.05f;

    /// <summary>The number of frames after which an exercise is restored.</summary>
    private const int FramesToReturn = 10;

    /// <summary>The number of frames after which a page has settled.</summary>
    private const int FramesToSettle = 45;

    /// <summary>The longest pause in the sound of something that plays.</summary>
    private const int FramesOfPause = 5 * 60;

    private const int FramesBetweenSearches = 10;

    /// <summary>The time in which a strum is recognised, from its beginning.</summary>
    private const int FramesOfStrum = 4 * 60;

    private readonly HeadlessHost _host;
    private readonly Dictionary<Playthrough, SongCount> _songs = [];
    private readonly HashSet<ChordAcceptanceEvaluator> _evaluators = [];
    private TirrookeViewContent? _song;
    private string _address = "";
    private int _framesAtAddress;
    private int _framesPlaying;
    private int _framesOfStandingFilm;
    private int _framesShownAsPlaying;
    private int _framesSinceSound;
    private int _frames;

    /// <summary>The frame of the last strum.</summary>
    private int _strumFrame = -FramesOfStrum;
    private string? _unplayedChord;
    private bool _wasTransporting;
    private float _position;
    private float _positionWhenChecked;
    private (int Events, int Chords, int Stars) _earned;

    /// <summary>The exercise that was left for the tuner or a video, and its progress.</summary>
    private (string Address, ChordPracticeCheckpoint Progress)? _leftPractice;

    /// <summary>The progress that the exercise to which the learner has just returned should have.</summary>
    private ChordPracticeCheckpoint? _expectedProgress;
    private string? _restart;

    public PlayingRules(HeadlessHost host)
    {
        _host = host;
        host.FrameEnded += Observe;
    }

    /// <summary>The chord that the learner should play now, or null.</summary>
    public string? ShownChord => Song is { } song ? ShownIn(song)
        : Find<ChordPracticeViewContent>() is { Value.InstrumentDefinition: not null } practice
            && practice.Object.GetAllBelow<TirroFretboard>().FirstOrDefault(static board => board.ActiveAndEnabled)
                is { Chord: { } chord } ? chord : null;

    public bool IsSongPaused => Song is { States.IsPausing: true } && !PopupManager.Instance!.IsPopupOpen;

    public bool IsSongPlaying => Song is { TransportControl.Transporting: true };

    /// <summary>Whether the loudspeaker is silent.</summary>
    public bool IsSilent => _framesSinceSound > 0;

    /// <summary>Whether the page shows that a song, a film or an exercise plays.</summary>
    public bool IsShownAsPlaying => Song is { } song
        ? song.TransportControl is { Transporting: true } or { Counting: true }
        : _host.Stage.Scenes.FindAll<Icon>().Exists(
            static icon => icon.ActiveAndEnabled && icon.Shape == Theme.Icon("pause"));

    private TirrookeViewContent? Song =>
        Find<TirrookeViewContent>() is { TransportControl: not null } song ? song : null;

    private bool HasSettled => _framesAtAddress > FramesToSettle;

    /// <summary>Called when the learner strums any chord.</summary>
    public void NoteStrum() => _strumFrame = _frames;

    /// <summary>Called after each frame.</summary>
    private void Observe()
    {
        FollowPractice();
        FollowSound();
        _framesOfStandingFilm =
            Find<VideoControls>() is { Player: { CanPlay: true, IsPlaying: false, IsSeeking: false } } film
            && film.PlayButton.Shape == film.PausePicture && !film.ProgressBar.IsHeld ? _framesOfStandingFilm + 1 : 0;
        _framesAtAddress = RouterSingleton.CurrentUrl == _address ? _framesAtAddress + 1 : 0;
        _address = RouterSingleton.CurrentUrl;
        if (Song is not { } song)
        {
            _framesPlaying = 0;
            return;
        }

        if (song != _song)
        {
            _song = song;
            song.Follower.Tracker.OnAcceptChord.AddListener(() => CountOf(song).Accepted++);
            // The song may begin and stop within one frame.
            song.OnTransportStarted += () => _wasTransporting = true;
        }

        var transport = song.TransportControl!;
        var isPlaying = transport is { Transporting: true, IsLoading: false } && !song.SongTransport.IsDragged;
        var hasJumped = Math.Abs(transport.Position - _position) > NearChange;
        _framesPlaying = isPlaying && !hasJumped ? _framesPlaying + 1 : 0;
        _position = transport.Position;
        var count = CountOf(song);
        // A chord may change in the frame in which the song stops.
        var isShown = transport.Transporting || _wasTransporting;
        _wasTransporting = transport.Transporting;
        if (!isShown || count.Chord == IndexAt(song, _position))
            return;
        count.Chord = IndexAt(song, _position);
        count.Shown++;
    }

    /// <summary>Follows what the learner and the loudspeaker play, and which chords count. It searches all pages, so it
    /// isn't done in each frame.</summary>
    private void FollowSound()
    {
        if (++_frames % FramesBetweenSearches > 0)
            return;
        var played = _host.PlayedSamples ??= [];
        _framesSinceSound = played.TrueForAll(static sample => sample == 0)
            ? _framesSinceSound + FramesBetweenSearches : 0;
        played.Clear();
        _framesShownAsPlaying = IsShownAsPlaying ? _framesShownAsPlaying + FramesBetweenSearches : 0;
        foreach (var evaluator in _host.Stage.Scenes.FindAll<ChordAcceptanceEvaluator>())
        {
            if (_evaluators.Add(evaluator))
            {
                evaluator.OnAcceptChord.AddListener(() => _unplayedChord ??= _frames - _strumFrame > FramesOfStrum
                    ? $"A chord counts {_frames - _strumFrame} frames after the last strum." : null);
            }
        }
    }

    /// <summary>Returns the first violated rule, or null.</summary>
    public string? FindFault()
    {
        if (_host.DrainExceptions() is [var error, ..])
            return $"An exception was logged: {error}";
        return _unplayedChord ?? FindLoss() ?? FindSoundOfNothing() ?? FindSilence()
            ?? (Song is { } song ? FindFaultOf(song) : null)
            ?? (Find<ChordPracticeViewContent>() is { } practice ? FindFaultOf(practice) : null);
    }

    /// <summary>Returns the current chord. The preview contains the next one as well.</summary>
    private static string? ShownIn(TirrookeViewContent song) =>
        song.Follower.Preview.Object.GetBelow<ChordBall>()?.Chord;

    private static int IndexAt(TirrookeViewContent song, float position) => song.Content!.Sections
        .SelectMany(static bar => bar.Chords).TakeWhile(chord => chord.Position <= position).Count() - 1;

    /// <summary>Checks that an exercise continues where it was after a visit to the tuner or a video.</summary>
    private void FollowPractice()
    {
        var address = RouterSingleton.CurrentUrl;
        var isHelp = address.StartsWith("tune/") || address.StartsWith("video/");
        var practice = Find<ChordPracticeViewContent>();
        if (_expectedProgress is { } expected && _framesAtAddress >= FramesToReturn
            && practice is { Value.InstrumentDefinition: not null })
        {
            // A chord strummed while the page was closing may have counted, and the last one ends the exercise.
            var groups = practice.Value.ChordPractice.Chords;
            var isLast = (expected.Block, expected.Chord) == (groups.Count - 1, groups[^1].Count - 1);
            var now = practice.Checkpoint;
            _restart = !isLast && (now.Block, now.Chord).CompareTo((expected.Block, expected.Chord)) < 0
                ? $"The exercise had the progress {expected}, and has {now}." : null;
            _expectedProgress = null;
        }

        if (practice is
            {
                ExerciseType: ChordPracticeViewContent.ExerciseTypes.ChordPractice,
                Value.InstrumentDefinition: not null,
            }
            && practice.Object.GetBelow<ChordListener>() is not null && isHelp && !PopupManager.Instance!.IsPopupOpen)
        {
            // A learner who goes back to a tuner or a video ends the exercise.
            if (address != _address)
                _leftPractice = RouterSingleton.PreviousUrl == _address ? (_address, practice.Checkpoint) : null;
            else if (_leftPractice is { } left)
                _leftPractice = (left.Address, practice.Checkpoint);
        }
        else if (address != _address)
        {
            _expectedProgress = _leftPractice is { } left && left.Address == address ? left.Progress : null;
            _leftPractice = null;
        }
    }

    private T? Find<T>() where T : Component =>
        _host.Stage.Scenes.FindAll<T>().Find(static part => part.ActiveAndEnabled);

    private SongCount CountOf(TirrookeViewContent song)
    {
        if (song.Follower.Tracker.CurrentPlaythrough is not { } round)
            return new();
        if (!_songs.TryGetValue(round, out var count))
            _songs[round] = count = new();
        return count;
    }

    /// <summary>Checks that the learner never loses progress.</summary>
    private string? FindLoss()
    {
        var model = CoreModelLocator.CoreModel.Value;
        var progress = Progression.ProgressionData.Value;
        var now = (
            progress.ProgressionEvents.Count, model.ChordHistory.HistoryDatapoints.Count(),
            progress.UkuleleLevelData.TotalStars);
        var before = _earned;
        _earned = now;
        return now.Item1 < before.Events || now.Item2 < before.Chords || now.TotalStars < before.Stars
            ? $"The learner had {before}, and has {now}." : null;
    }

    /// <summary>Checks that nothing is audible unless the page shows it as playing.</summary>
    private string? FindSoundOfNothing()
    {
        if (_framesOfStandingFilm > FramesToSettle)
            return "A film stands still, and is shown as playing.";
        if (!HasSettled)
            return null;
        var films = _host.Stage.Scenes.FindAll<VideoControls>();
        foreach (var player in _host.Stage.Scenes.FindAll<MediaPlayer>())
        {
            if (player is not { IsPlaying: true, IsSeeking: false, IsMuted: false, Volume: > 0 })
                continue;
            if (films.Find(film => film.Player == player) is { } controls)
            {
                // The page is told one frame after a film has begun, which may have taken long to load.
                if (!IsFilmShownAsPlaying(controls))
                    _host.StepWithoutDrawing();
                if (player.IsPlaying && !IsFilmShownAsPlaying(controls))
                    return "A film plays that isn't shown as playing.";
            }
            else if (Song is not { } song || song.States.IsPausing)
            {
                return "A song plays that isn't shown as playing.";
            }
        }

        return _host.Stage.Scenes.FindAll<SoundSource>().Exists(static source =>
            source is { IsLooping: true, IsPlaying: true, Volume: > 0, ActiveAndEnabled: false })
            ? "A loop plays on a page that was left." : null;
    }

    /// <summary>Checks that what is shown as playing is audible.</summary>
    private string? FindSilence()
    {
        if (Math.Min(_framesShownAsPlaying, _framesSinceSound) <= FramesOfPause)
            return null;
        try
        {
            // Other threads load the sound, which can take many frames. Films can begin with words.
            _host.StepUntil(() => !IsSilent || !IsShownAsPlaying);
            return null;
        }
        catch (TimeoutException)
        {
            return $"Something is shown as playing, and silent for {_framesSinceSound} frames.";
        }
    }

    private static bool IsFilmShownAsPlaying(VideoControls film) =>
        film.ActiveAndEnabled && film.PlayButton.Shape == film.PausePicture;

    /// <summary>Checks that the shown chord is the judged one, and that the counts match.</summary>
    private string? FindFaultOf(TirrookeViewContent song)
    {
        var tracker = song.Follower.Tracker;
        if (_framesPlaying > 10 && _position == _positionWhenChecked && _position < song.TransportControl!.Duration - 1)
            return $"The song stands still at {_position}, and is shown as playing.";
        _positionWhenChecked = _framesPlaying > 0 ? _position : -1;
        if (_framesPlaying > 2 && IndexAt(song, _position - NearChange) == IndexAt(song, _position + NearChange)
            && IndexAt(song, _position) is >= 0 and var index)
        {
            var due = song.Content!.Sections.SelectMany(static bar => bar.Chords).ElementAt(index);
            var shown = ShownIn(song);
            if (due.Id is not null && (shown != due.Id || song.Follower.LastChord != due.Id))
                return $"At {_position} {due.Id} is due, {shown} is shown, and {song.Follower.LastChord} is judged.";
        }

        if (tracker.CurrentPlaythrough is not { } round)
            return null;
        var count = CountOf(song);
        var result = round.Datapoint;
        var (heard, wanted) = (result.repetitions.Sum(), result.totalChords.Sum());
        if (heard > count.Accepted)
            return $"{heard} chords count, and {count.Accepted} were accepted.";
        if (wanted > count.Shown)
            return $"{wanted} chords were wanted, and {count.Shown} were shown.";
        // A fault in most strums is told in place of a few right ones.
        return heard > 0 && round.MainFault is null
            ? FindWrongResult(song.Ending.EndScreen, $"{heard} of {wanted} chords right") : null;
    }

    /// <summary>Checks that the page at the end of a song shows what was counted.</summary>
    private static string? FindWrongResult(EndScreen end, string expected) =>
        end.Object.Active && !end.Object.GetAllBelow<TextLabel>().Any(label => label.Text.StartsWith(expected))
            ? $"The end doesn't say: {expected}." : null;

    private string? FindFaultOf(ChordPracticeViewContent practice)
    {
        if (_restart is not null)
            return _restart;
        if (practice.Value.InstrumentDefinition is not { } table
            || practice.Object.GetBelow<ChordAcceptanceEvaluator>() is not { } evaluator
            || !Enumerable.Range(0, 128).Any(evaluator.IsInChord))
        {
            return null;
        }

        var chord = practice.CurrentChord;
        var isJudged = table.PitchesOf(chord).All(evaluator.IsInChord);
        var isShown = practice.Object.GetAllBelow<TirroFretboard>().Any(board => board.Chord == chord);
        return isJudged && isShown ? null : $"{chord} is due. Shown: {isShown}, judged: {isJudged}.";
    }

    private sealed class SongCount
    {
        public int Chord { get; set; } = -1;

        public int Shown { get; set; }

        public int Accepted { get; set; }
    }
}
