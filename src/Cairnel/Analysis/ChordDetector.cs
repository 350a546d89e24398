namespace Cairnel.Analysis;

/// <summary>Tells which MIDI notes sound when several strings ring at once.</summary>
/// <remarks>Every string brings its overtones, which fall on notes that nobody plays. Only a note that no lower one
/// explains surely sounds; if such notes leave a string over, it plays one of the others.</remarks>
internal sealed class ChordDetector
{
    /// <summary>So long a look tells notes apart that are two semitones from each other, from D3 on.</summary>
    public const int WindowSamples = 8192;
    public const int Notes = 128;

    private const int Strings = 4;

    /// <summary>Semitones from a note to the partials that can be as loud as itself: the second, the third and the
    /// fourth.</summary>
    private static readonly int[] OvertoneSemitones = [12, 19, 24];

    /// <summary>Decibels against the loudest note. Of the notes that are played 99 in 100 lie above the middle between
    /// the two, of all others as many below it.</summary>
    private const float PlayedDecibels = -13;
    private const float SilentDecibels = -22;

    /// <summary>Decibels by which small bodies and cheap microphones weaken each semitone from A3 down to D3, the
    /// lowest string.</summary>
    private const float LossPerSemitone = 1;
    private const int A3 = 57;
    private const int D3 = 50;

    /// <summary>By how much a body may swallow a string's own tone, in power, and how much less its second partial
    /// tells. With more of both, the notes of a song in the room would pass for strings.</summary>
    private const float MaxBodyLoss = 5;
    private const float SecondPartialWeight = 0.5f;
    private const int FifthSemitones = 7;

    /// <summary>What is louder than this below the lowest string, against the loudest one, in power, is no trace of the
    /// strings but a voice or a song, and second partials may be theirs.</summary>
    private const float MaxPowerBelowStrings = 0.001f;

    /// <summary>Below the lowest string only a voice or a hum is as loud as the strings. The body that was struck is so
    /// much fainter, at least.</summary>
    private const float ForeignDecibels = -8;

    /// <summary>What a string keeps of its power over so many looks (70 ms): the high ones lose up to 50 dB a second
    /// while they ring, and more than 100 when a finger touches them.</summary>
    private const float RingingPowerRatio = 0.45f;
    private const float DampedPowerRatio = 0.2f;
    private const int HistoryHops = 6;

    /// <summary>The notes can be told once the first eighth of the look is this loud against the rest, and has been for
    /// so many looks. Before, the stroke itself is in sight, and with it the short sound of strings that are
    /// damped.</summary>
    private const float SettledPowerRatio = 0.3f;
    private const int HopsToSettle = 5;

    /// <summary>What silent notes have together, against those that sound. Callers take a chord for played if its notes
    /// have 0.6 of the energy of all others, so with four strings known each of them has to be right.</summary>
    private const float SilentNotesShare = 1.2f;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _noiseFloor;
    private readonly PeakList _peaks = new();
    private readonly float[] _thresholds;
    private readonly float[] _notePower = new float[Notes + OvertoneSemitones[^1]];
    private readonly float[] _presence = new float[Notes];
    private readonly bool[] _isOvertone = new bool[Notes];
    private readonly float[][] _history = [.. Enumerable.Range(0, HistoryHops).Select(static _ => new float[Notes])];
    private int _historyIndex;
    private int _settledHops;

    /// <summary>The smallest part of a string that no sure note needed since the stroke. One that fades is played all
    /// the same, or a seventh chord would end as the plain one.</summary>
    private float _stringsLeft = 1;

    /// <summary>What sounds, but is no string that was struck and rings.</summary>
    private float _foreign;

    public ChordDetector(float rate, int hop)
    {
        _spectrum = new Spectrum(WindowSamples, rate, 4000);
        _noiseFloor = new NoiseFloor(_spectrum, hop / rate);
        _thresholds = new float[_spectrum.Power.Length];
    }

    /// <summary>The power of the room behind whatever rings.</summary>
    public double NoisePower => _spectrum.NoisePower;

    /// <summary>The power of all that is heard.</summary>
    public double TotalPower => _spectrum.TotalPower;

    /// <summary>How surely each note sounds, from 0 to 1. The silent ones get a little; all are 0 while nothing can be
    /// told.</summary>
    public ReadOnlySpan<float> Presence => _presence;

    /// <summary>All that rings, from low to high, overtones as well; nothing while the stroke itself is in
    /// sight.</summary>
    public ReadOnlySpan<Peak> Tones => _settledHops > HopsToSettle ? _peaks.Peaks : [];

    /// <param name="history">What was heard.</param>
    /// <param name="lowest">The lowest note that may be played.</param>
    /// <param name="highest">The highest.</param>
    /// <param name="isPlayed">Whether somebody may be playing. If not, this is what the room sounds like.</param>
    /// <param name="isSteady">Whether the look has begun after the latest stroke, and strings can only fade.</param>
    public void Process(SignalHistory history, int lowest, int highest, bool isPlayed, bool isSteady)
    {
        _spectrum.Update(history);
        _noiseFloor.Limit(_spectrum);
        if (isPlayed)
            _noiseFloor.DiscardPending();
        else
            _noiseFloor.Update(_spectrum, seconds: 1);
        _noiseFloor.FillThresholds(_thresholds);
        _peaks.Find(_spectrum, _thresholds);
        Array.Clear(_notePower);
        foreach (var peak in _peaks.Peaks)
        {
            var note = (int)MathF.Round(69 + 12 * MathF.Log2(peak.Frequency / 440));
            if (note >= 0 && note < _notePower.Length)
                _notePower[note] += peak.Power;
        }

        _foreign = 0;
        Array.Clear(_presence);
        var left = FindStrings(lowest, highest);
        WeakenDamped(lowest, highest);
        _settledHops = IsSettled(history.Latest(WindowSamples)) ? _settledHops + 1 : 0;
        _stringsLeft = isSteady && _settledHops > HopsToSettle ? Math.Min(_stringsLeft, left) : 1;
        if (_settledHops > HopsToSettle)
            FillSilence(lowest, highest, Math.Min(_stringsLeft, left));
        else
            Array.Clear(_presence);
    }

    /// <summary>The stroke has left the look if its beginning sounds like the rest.</summary>
    private static bool IsSettled(ReadOnlySpan<float> samples) =>
        Level.Power(samples[..(WindowSamples / 8)])
            > SettledPowerRatio * Level.Power(samples[(WindowSamples / 8)..]) + PeakList.SilentPower;

    /// <returns>The part of a string that no sure note needs.</returns>
    private float FindStrings(int lowest, int highest)
    {
        var loudest = PeakList.SilentPower;
        for (var note = lowest; note <= highest; note++)
            loudest = Math.Max(loudest, _notePower[note]);
        var isAlone = !_notePower.AsSpan(0, lowest).ContainsAnyExceptInRange(0, MaxPowerBelowStrings * loudest);
        float sure = 0, doubtful = PeakList.SilentPower;
        Span<float> strings = stackalloc float[Strings];
        // A voice has tones below the lowest string too, and they explain those above.
        var below = Math.Max(0, lowest - OvertoneSemitones[0]);
        for (var note = below; note <= highest; note++)
        {
            var strength = isAlone && note >= Math.Max(lowest, A3) ? PlayedPower(note, highest) : _notePower[note];
            var level = 10 * MathF.Log10(strength / loudest)
                + (note < lowest ? ForeignDecibels : LossPerSemitone * Math.Clamp(A3 - note, 0, A3 - D3));
            _presence[note] = Math.Clamp((level - SilentDecibels) / (PlayedDecibels - SilentDecibels), 0, 1);
            _isOvertone[note] = IsExplained(note, below);
            if (_isOvertone[note])
            {
                doubtful += _presence[note] *= Likelihood(note);
                continue;
            }

            sure += _presence[note];
            var power = _notePower[note];
            foreach (ref var known in strings)
            {
                if (power > known)
                    (known, power) = (power, known);
            }
        }

        var left = Math.Clamp(Strings - sure, 0, 1);
        for (var note = below; note <= highest; note++)
        {
            if (_isOvertone[note])
                _presence[note] *= left / doubtful;
            else if (note < lowest)
                Weaken(note, 1);
            else if (_notePower[note] < strings[^1])
                // What is fainter than four others is none of the strings.
                Weaken(note, 1, _notePower[note] / strings[^1]);
        }

        return left;
    }

    /// <summary>How loud a note is, as far as it tells that a string is played. Some bodies swallow a string's own
    /// tone, but not its second partial. Below A3 <see cref="LossPerSemitone"/> makes up for that.</summary>
    private float PlayedPower(int note, int highest)
    {
        var own = _notePower[note];
        // The string a fifth below has a partial there too.
        if (note >= FifthSemitones && _presence[note - FifthSemitones] > 0.5f)
            return own;
        var second = SecondPartialWeight * _notePower[note + OvertoneSemitones[0]];
        // It may be another string. That one has no third partial of this one.
        if (note + OvertoneSemitones[0] <= highest)
            second = Math.Min(second, 10 * _notePower[note + OvertoneSemitones[1]]);
        return Math.Max(own, Math.Min(second, MaxBodyLoss * own));
    }

    private bool IsExplained(int note, int below)
    {
        foreach (var distance in OvertoneSemitones)
        {
            if (note - distance >= below && !_isOvertone[note - distance] && _presence[note - distance] > 0.5f)
                return true;
        }

        return false;
    }

    /// <summary>A string has a row of strong partials, an overtone hardly more than one. Even so the right one wins
    /// only in nine of ten cases, so a small power leaves the others a share.</summary>
    private float Likelihood(int note) =>
        MathF.Pow((_notePower[note] + PeakList.SilentPower) * (_notePower[note + 12] + PeakList.SilentPower)
            * (_notePower[note + 19] + PeakList.SilentPower), 0.13f);

    /// <summary>A string that a finger touches is no note of the chord, but without it the chord isn't whole.</summary>
    private void WeakenDamped(int lowest, int highest)
    {
        var before = _history[_historyIndex];
        for (var note = lowest; note <= highest; note++)
        {
            var kept = _notePower[note] / (before[note] + PeakList.SilentPower);
            Weaken(note, Math.Clamp((RingingPowerRatio - kept) / (RingingPowerRatio - DampedPowerRatio), 0, 1));
        }

        _notePower.AsSpan(0, Notes).CopyTo(before);
        _historyIndex = (_historyIndex + 1) % HistoryHops;
    }

    /// <summary>Takes a part of a note away. It sounds all the same, and the more it weighs, the less sure the whole
    /// chord is.</summary>
    private void Weaken(int note, float part, float weight = 1)
    {
        _foreign += part * weight * _presence[note];
        _presence[note] *= 1 - part;
    }

    /// <summary>Gives the silent notes their share, and what is strange. The fewer notes are sure, the less they can be
    /// asked.</summary>
    private void FillSilence(int lowest, int highest, float left)
    {
        var sum = 0f;
        for (var note = lowest; note <= highest; note++)
            sum += _presence[note];
        var rest = SilentNotesShare / (1 + left) * (sum + _foreign) + _foreign;
        var share = rest / Math.Max(1, highest - lowest + 1 - sum);
        for (var note = lowest; note <= highest; note++)
            _presence[note] = Math.Max(_presence[note], share);
    }
}
