using ContentBuilder.Chords;
using ContentBuilder.Sounds;
using ContentBuilder.Strings;

namespace ContentBuilder.Songs;

/// Plays a score at one speed. Each instrument is recorded once, whoever wants to hear it.
internal sealed class Band
{
    private readonly Score _score;
    private readonly Pattern _pattern;
    private readonly double _speed;
    private readonly double _beat;
    private readonly double _seconds;
    private readonly Lazy<float[]> _ukulele, _bass, _drums, _whistle, _sticks;

    public Band(Score score, Pattern pattern, double speed)
    {
        (_score, _pattern, _speed) = (score, pattern, speed);
        _beat = 60 / score.Tempo / speed;
        // The recording goes on a little after the last bar: the players look for its end there.
        _seconds = Second(score.Bars.Length + 1) + 0.5;
        (_ukulele, _bass, _drums, _whistle, _sticks) = (new(Strum), new(PlayBass), new(Drum), new(Whistle), new(Count));
    }

    public float[][] Play(string type)
    {
        Stereo mix = new(_seconds);
        var isPractice = type == "PracticeFull";
        mix.Add(_ukulele.Value, isPractice ? 0.26 : 0.2, isPractice ? 0 : -0.3);
        mix.Add(_bass.Value, isPractice ? 0.12 : 0.25, 0.1, room: 0);
        mix.Add(isPractice ? _sticks.Value : _drums.Value, isPractice ? 0.04 : 0.11, 0.3, room: 0.1);
        if (type == "BandFull")
            mix.Add(_whistle.Value, 0.07, 0.05, room: 0.2);
        return mix.Finish();
    }

    private double Second(int bar, double beat = 0) => Rendering.Margin + _score.Second(bar) / _speed + beat * _beat;

    private float[] Strum()
    {
        Ukulele ukulele = new(Body.Ukulele);
        var step = _pattern.Beats / _pattern.Strokes.Length;
        var last = _score.Bars.Length - 1;
        ukulele.Strum(Notes(last, 0), Second(last), StrokeKind.Down, 1);
        for (var (beat, stroke) = ((double)_score.Metre.Beats, 0); beat < last * _score.Metre.Beats - 1e-6; beat += step, stroke++)
        {
            if (_pattern.Strokes[stroke % _pattern.Strokes.Length] is not var (kind, strength))
                continue;
            var bar = (int)((beat + 1e-6) / _score.Metre.Beats);
            // Nobody plays like a clock.
            var late = 0.004 * Math.Sin(stroke * 2.4);
            ukulele.Strum(Notes(bar, beat - bar * _score.Metre.Beats), Second(0, beat) + late, kind, strength, stroke);
        }

        return ukulele.Sound(_seconds);
    }

    private int[] Notes(int bar, double beat) => Tuning.Standard.Notes(Chord(bar, beat));

    private ChordName Chord(int bar, double beat) =>
        _score.Bars[bar].Chords.Last(chord => chord.At <= beat + 1e-6).Name;

    /// The root on the first beat, and the fifth below or above it in the middle of the bar.
    private float[] PlayBass()
    {
        Ukulele bass = new(Body.Bass);
        for (var bar = 1; bar < _score.Bars.Length; bar++)
        {
            Pluck(bar, 0);
            if (_score.Metre.Beats % 2 == 0 && bar < _score.Bars.Length - 1)
                Pluck(bar, _score.Metre.Beats / 2);
        }

        return bass.Sound(_seconds);

        void Pluck(int bar, int beat)
        {
            var chord = Chord(bar, beat);
            var isRoot = beat == 0 || _score.Bars[bar].Chords.Length > 1;
            var root = 36 + (chord.Pitch + 8) % 12 - 8;
            bass.Pluck(0, Second(bar, beat), new(isRoot ? root : root + (root < 33 ? 7 : -5))
            {
                Seconds = 3, Brightness = 900, Position = 0.2, Damping = 0.6,
            });
        }
    }

    private float[] Drum()
    {
        var track = Track.Silence(_seconds);
        for (var bar = 1; bar < _score.Bars.Length - 1; bar++)
            Drums.AddBar(track, Second(bar), _beat, _score.Metre, bar);
        return track;
    }

    /// A click on each beat for those who practise.
    private float[] Count()
    {
        var track = Track.Silence(_seconds);
        for (var bar = 1; bar < _score.Bars.Length; bar++)
            for (var beat = 0; beat < _score.Metre.Beats; beat++)
                track.Add(Clicks.Block(beat == 0 ? 1480 : 990), Second(bar, beat), beat == 0 ? 1 : 0.7);
        return track;
    }

    private float[] Whistle() => Songs.Whistle.Play(
        [.. _score.Bars.SelectMany((bar, i) => bar.Notes.Select(note =>
            (Second(i, note.At), note.Beats * _beat, note.Pitch, !note.IsSlur)))],
        _seconds);
}
