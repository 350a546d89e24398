using System.Globalization;
using Cairnel.Analysis;
using Orvo.Music.Strum;

namespace Modules.Audio.Strumming;

public sealed partial class Strumminator
{
    private const int Accent = 0;
    private const int SecondAccent = 1;
    private const int Plain = 2;

    /// <summary>The clicks after the accented first beat, by their beat and the index of their sound.</summary>
    private static readonly Dictionary<MetronomeType, (float Beat, int Click)[]> Clicks = new()
    {
        [MetronomeType.ThreeFour] = [(1, Plain), (2, Plain)],
        [MetronomeType.FourFour] = [(1, Plain), (2, Plain), (3, Plain)],
        [MetronomeType.SixEight] = [(1, Plain), (2, Plain), (3, SecondAccent), (4, Plain), (5, Plain)],
        [MetronomeType.DoubleSpeed] =
            [(0.5f, Plain), (1, Plain), (1.5f, Plain), (2, Accent), (2.5f, Plain), (3, Plain), (3.5f, Plain)],
        [MetronomeType.DoubleLength] =
            [(1, Plain), (2, Plain), (3, Plain), (4, Accent), (5, Plain), (6, Plain), (7, Plain)],
    };

    /// <summary>Changes the tempo. While a loop plays, a new one in that tempo continues at the same beat.</summary>
    private void ApplyTempo(float tempo)
    {
        var (wasPlaying, playedPart) = (IsPlaying, IsPlaying ? Time / _loopSeconds : 0);
        Stop();
        _tempo = tempo;
        _isMixed = false;
        _loopSeconds = 60 / _tempo * _patternBeats * Math.Max(1, _selectedChords.Length);
        if (wasPlaying)
        {
            _isLoopPending = true;
            _loopStartTime = Now - playedPart * _loopSeconds;
            _entryTime = Now + LeadSeconds;
        }
    }

    private void StartWaitingLoop()
    {
        MixLoop();
        var delay = Math.Max(0, _entryTime - Now);
        Aud.Time = (Time + delay) % _loopSeconds;
        Aud.PlayIn(delay);
        _isLoopPending = false;
    }

    private void MixLoop()
    {
        var rounds = Math.Max(1, _selectedChords.Length);
        var mix = new float[(int)Math.Ceiling(_loopSeconds * SampleRate)];
        for (var i = 0; i < _strokes.Count * rounds; i++)
        {
            if (_strokes[i % _strokes.Count] is { Type: not (StrokeType.None or StrokeType.Invisible) } stroke
                && !MixStroke(mix, stroke, i))
            {
                break;
            }
        }

        for (var start = 0; UseMetronome && start < rounds * _patternBeats; start += _patternBeats)
        {
            MixClick(mix, Accent, start);
            // A pattern may be shorter than the bar. Its last clicks would wrap around to the beginning.
            foreach (var (beat, click) in Clicks[_metronomeType].Where(click => click.Beat < _patternBeats))
                MixClick(mix, click, start + beat);
        }

        Aud.Clip = new(mix, 1, SampleRate)
        {
            Name = "strumming_audio" + Stage.Running.Clock.Time.ToString(CultureInfo.InvariantCulture),
        };
        _isMixed = true;
    }

    /// <summary>Mixes the stroke with this index in the loop. Returns false if there is no sample for it.</summary>
    private bool MixStroke(float[] mix, Stroke stroke, int index)
    {
        var strokeIndex = (int)stroke.Type;
        if (ChordsList.Count == 0)
        {
            // Without chords, each kind of stroke has its own click.
            MixClick(mix, strokeIndex, (float)index / _strokesPerBeat);
            return true;
        }

        var chord = index / _strokes.Count < _selectedChords.Length ? _selectedChords[index / _strokes.Count] : -1;
        var sampleIndex = chord * SamplesPerChord + strokeIndex;
        if (chord < 0 || sampleIndex >= _chordSamples.Length)
        {
            Log.Error($"There is no sample for a stroke of this song: {stroke.Type}, number {index}.");
            return false;
        }

        Mix(mix, _chordSamples[sampleIndex], (int)(index * SecondsPerStroke * SampleRate), stroke.Dynamics);
        return true;
    }

    private void MixClick(float[] mix, int click, float beat) =>
        Mix(mix, _clickSamples[click], (int)(beat * 60 / _tempo * SampleRate), 1);

    /// <summary>Mixes a sound into the loop. Its end wraps around to the beginning.</summary>
    private static void Mix(float[] mix, float[] sound, int start, float gain)
    {
        var done = 0;
        var offset = start % mix.Length;
        while (done < sound.Length)
        {
            var part = sound.AsSpan(done, Math.Min(sound.Length - done, mix.Length - offset));
            VectorMath.AddScaled(mix.AsSpan(offset, part.Length), part, gain);
            done += part.Length;
            offset = 0;
        }
    }
}
