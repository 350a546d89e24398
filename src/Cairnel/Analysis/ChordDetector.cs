namespace Cairnel.Analysis;

/// <summary>Tells which MIDI notes sound when several strings ring at once.</summary>
/// <remarks>Every string brings its overtones, which fall on notes that nobody plays. Only a note that no lower one
/// explains surely sounds; if such notes leave a string over, it plays one of the others.</remarks>
internal sealed class ChordDetector
{
    /// <summary>So long a look tells notes apart that are two semitones from each other, from D3 on.</summary>
    public const int Samples = 8192;
    public const int Notes = 128;

    private const int Strings = 4;

    /// <summary>Semitones from a note to the partials that can be as loud as itself: the second, the third and the
    /// fourth.</summary>
    private static readonly int[] Overtones = [12, 19, 24];

    /// <summary>Decibels against the loudest note. Of the notes that are played 99 in 100 lie above the middle between
    /// the two, of all others as many below it.</summary>
    private const float Plain = -13, Faint = -22;

    /// <summary>Decibels by which small bodies and cheap microphones weaken each semitone from A3 down to D3, the
    /// lowest string.</summary>
    private const float Swallowed = 1;
    private const int A3 = 57, D3 = 50;

    /// <summary>By how much a body may swallow a string's own tone, in power, and how much less its second partial
    /// tells. With more of both, the notes of a song in the room would pass for strings.</summary>
    private const float Swallows = 5, Fainter = 0.5f;
    private const int Fifth = 7;

    /// <summary>What is louder than this below the lowest string, against the loudest one, in power, is no trace of the
    /// strings but a voice or a song, and second partials may be theirs.</summary>
    private const float Beside = 0.001f;

    /// <summary>Below the lowest string only a voice or a hum is as loud as the strings. The body that was struck is so
    /// much fainter, at least.</summary>
    private const float Foreign = -8;

    /// <summary>What a string keeps of its power over so many looks (70 ms): the high ones lose up to 50 dB a second
    /// while they ring, and more than 100 when a finger touches them.</summary>
    private const float Ringing = 0.45f, Touched = 0.2f;
    private const int Looks = 6;

    /// <summary>The notes can be told once the first eighth of the look is this loud against the rest, and has been for
    /// so many looks. Before, the stroke itself is in sight, and with it the short sound of strings that are
    /// damped.</summary>
    private const float Settled = 0.3f;
    private const int Wait = 5;

    /// <summary>What silent notes have together, against those that sound. Callers take a chord for played if its notes
    /// have 0.6 of the energy of all others, so with four strings known each of them has to be right.</summary>
    private const float Rest = 1.2f;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _room;
    private readonly PeakList _peaks = new();
    private readonly float[] _floor;
    private readonly float[] _heard = new float[Notes + Overtones[^1]];
    private readonly float[] _presence = new float[Notes];
    private readonly bool[] _isOvertone = new bool[Notes];
    private readonly float[][] _looks = [.. Enumerable.Range(0, Looks).Select(static _ => new float[Notes])];
    private int _look, _settledFor;

    /// <summary>The smallest part of a string that no sure note needed since the stroke. One that fades is played all
    /// the same, or a seventh chord would end as the plain one.</summary>
    private float _left = 1;

    /// <summary>What sounds, but is no string that was struck and rings.</summary>
    private float _strange;

    public ChordDetector(float rate, int hop)
    {
        _spectrum = new Spectrum(Samples, rate, 4000);
        _room = new NoiseFloor(_spectrum, hop / rate);
        _floor = new float[_spectrum.Power.Length];
    }

    /// <summary>The power of the room behind whatever rings.</summary>
    public double Room => _spectrum.Noise;

    /// <summary>The power of all that is heard.</summary>
    public double Total => _spectrum.Total;

    /// <summary>How surely each note sounds, from 0 to 1. The silent ones get a little; all are 0 while nothing can be
    /// told.</summary>
    public ReadOnlySpan<float> Presence => _presence;

    /// <summary>All that rings, from low to high, overtones as well; nothing while the stroke itself is in
    /// sight.</summary>
    public ReadOnlySpan<Peak> Tones => _settledFor > Wait ? _peaks.Peaks : [];

    /// <param name="history">What was heard.</param>
    /// <param name="lowest">The lowest note that may be played.</param>
    /// <param name="highest">The highest.</param>
    /// <param name="isPlayed">Whether somebody may be playing. If not, this is what the room sounds like.</param>
    /// <param name="isSteady">Whether the look has begun after the latest stroke, and strings can only fade.</param>
    public void Listen(SignalHistory history, int lowest, int highest, bool isPlayed, bool isSteady)
    {
        _spectrum.Look(history);
        _room.Bound(_spectrum);
        if (isPlayed)
            _room.Forget();
        else
            _room.Hear(_spectrum, seconds: 1);
        _room.Exceeded(_floor);
        _peaks.Find(_spectrum, _floor);
        Array.Clear(_heard);
        foreach (var peak in _peaks.Peaks)
        {
            var note = (int)MathF.Round(69 + 12 * MathF.Log2(peak.Frequency / 440));
            if (note >= 0 && note < _heard.Length)
                _heard[note] += peak.Power;
        }

        _strange = 0;
        Array.Clear(_presence);
        var left = FindStrings(lowest, highest);
        LeaveOutTouched(lowest, highest);
        _settledFor = IsSettled(history.Latest(Samples)) ? _settledFor + 1 : 0;
        _left = isSteady && _settledFor > Wait ? Math.Min(_left, left) : 1;
        if (_settledFor > Wait)
            FillSilence(lowest, highest, Math.Min(_left, left));
        else
            Array.Clear(_presence);
    }

    /// <summary>The stroke has left the look if its beginning sounds like the rest.</summary>
    private static bool IsSettled(ReadOnlySpan<float> samples) =>
        Level.Power(samples[..(Samples / 8)]) > Settled * Level.Power(samples[(Samples / 8)..]) + PeakList.Silence;

    /// <returns>The part of a string that no sure note needs.</returns>
    private float FindStrings(int lowest, int highest)
    {
        var loudest = PeakList.Silence;
        for (var note = lowest; note <= highest; note++)
            loudest = Math.Max(loudest, _heard[note]);
        var isAlone = !_heard.AsSpan(0, lowest).ContainsAnyExceptInRange(0, Beside * loudest);
        float sure = 0, doubtful = PeakList.Silence;
        Span<float> strings = stackalloc float[Strings];
        // A voice has tones below the lowest string too, and they explain those above.
        var below = Math.Max(0, lowest - Overtones[0]);
        for (var note = below; note <= highest; note++)
        {
            var strength = isAlone && note >= Math.Max(lowest, A3) ? Strength(note, highest) : _heard[note];
            var level = 10 * MathF.Log10(strength / loudest)
                + (note < lowest ? Foreign : Swallowed * Math.Clamp(A3 - note, 0, A3 - D3));
            _presence[note] = Math.Clamp((level - Faint) / (Plain - Faint), 0, 1);
            _isOvertone[note] = IsExplained(note, below);
            if (_isOvertone[note])
            {
                doubtful += _presence[note] *= Likelihood(note);
                continue;
            }

            sure += _presence[note];
            var power = _heard[note];
            foreach (ref var known in strings)
                if (power > known)
                    (known, power) = (power, known);
        }

        var left = Math.Clamp(Strings - sure, 0, 1);
        for (var note = below; note <= highest; note++)
            if (_isOvertone[note])
                _presence[note] *= left / doubtful;
            else if (note < lowest)
                Doubt(note, 1);
            else if (_heard[note] < strings[^1])
                // What is fainter than four others is none of the strings.
                Doubt(note, 1, _heard[note] / strings[^1]);
        return left;
    }

    /// <summary>How loud a note is, as far as it tells that a string is played. Some bodies swallow a string's own
    /// tone, but not its second partial. Below A3 <see cref="Swallowed"/> makes up for that.</summary>
    private float Strength(int note, int highest)
    {
        var own = _heard[note];
        // The string a fifth below has a partial there too.
        if (note >= Fifth && _presence[note - Fifth] > 0.5f)
            return own;
        var second = Fainter * _heard[note + Overtones[0]];
        // It may be another string. That one has no third partial of this one.
        if (note + Overtones[0] <= highest)
            second = Math.Min(second, 10 * _heard[note + Overtones[1]]);
        return Math.Max(own, Math.Min(second, Swallows * own));
    }

    private bool IsExplained(int note, int below)
    {
        foreach (var distance in Overtones)
            if (note - distance >= below && !_isOvertone[note - distance] && _presence[note - distance] > 0.5f)
                return true;
        return false;
    }

    /// <summary>A string has a row of strong partials, an overtone hardly more than one. Even so the right one wins
    /// only in nine of ten cases, so a small power leaves the others a share.</summary>
    private float Likelihood(int note) =>
        MathF.Pow((_heard[note] + PeakList.Silence) * (_heard[note + 12] + PeakList.Silence)
            * (_heard[note + 19] + PeakList.Silence), 0.13f);

    /// <summary>A string that a finger touches is no note of the chord, but without it the chord isn't whole.</summary>
    private void LeaveOutTouched(int lowest, int highest)
    {
        var before = _looks[_look];
        for (var note = lowest; note <= highest; note++)
        {
            var kept = _heard[note] / (before[note] + PeakList.Silence);
            Doubt(note, Math.Clamp((Ringing - kept) / (Ringing - Touched), 0, 1));
        }

        _heard.AsSpan(0, Notes).CopyTo(before);
        _look = (_look + 1) % Looks;
    }

    /// <summary>Takes a part of a note away. It sounds all the same, and the more it weighs, the less sure the whole
    /// chord is.</summary>
    private void Doubt(int note, float part, float weight = 1)
    {
        _strange += part * weight * _presence[note];
        _presence[note] *= 1 - part;
    }

    /// <summary>Gives the silent notes their share, and what is strange. The fewer notes are sure, the less they can be
    /// asked.</summary>
    private void FillSilence(int lowest, int highest, float left)
    {
        var sum = 0f;
        for (var note = lowest; note <= highest; note++)
            sum += _presence[note];
        var rest = Rest / (1 + left) * (sum + _strange) + _strange;
        var share = rest / Math.Max(1, highest - lowest + 1 - sum);
        for (var note = lowest; note <= highest; note++)
            _presence[note] = Math.Max(_presence[note], share);
    }
}
