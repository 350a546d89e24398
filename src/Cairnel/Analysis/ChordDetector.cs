namespace Cairnel.Analysis;

/// <summary>Detects which MIDI notes sound when several strings ring at once.</summary>
/// <remarks>Each string has overtones, which look like other notes. A note that isn't an overtone of a lower one is
/// certainly played. If there are fewer such notes than strings, the rest of the strings is shared among the possible
/// overtones, by their likelihood.</remarks>
internal sealed class ChordDetector
{
    /// <summary>The length of the analysis window. It separates notes two semitones apart from D3 on.</summary>
    public const int WindowSamples = 8192;

    /// <summary>The number of MIDI notes.</summary>
    public const int NoteCount = 128;

    private const int StringCount = 4;

    /// <summary>The semitones from a note to its second, third and fourth partial, which can be as loud as the note
    /// itself.</summary>
    private static readonly int[] OvertoneSemitones = [12, 19, 24];

    /// <summary>From this level on a note counts as played, in dB below the loudest.</summary>
    private const float PlayedDecibels = -13;
    /// <summary>Below this level a note counts as silent, in dB below the loudest.</summary>
    private const float SilentDecibels = -22;

    /// <summary>How much small bodies and cheap microphones weaken each semitone below A3, in dB.</summary>
    private const float LossPerSemitone = 1;
    private const int A3 = 57;
    private const int D3 = 50;

    /// <summary>The maximum factor by which a body may weaken a string's fundamental, in power. With more, notes of a
    /// song in the room would count as strings.</summary>
    private const float MaxBodyLoss = 5;
    /// <summary>How much the second partial counts as evidence for a string, in power.</summary>
    private const float SecondPartialWeight = 0.5f;
    private const int FifthSemitones = 7;

    /// <summary>The maximum power below the lowest string, relative to the loudest note. More than that is a voice or a
    /// song, whose second partials don't tell about strings.</summary>
    private const float MaxPowerBelowStrings = 0.001f;

    /// <summary>The level added to sounds below the lowest string, in dB, so that the thump of the body doesn't
    /// count.</summary>
    private const float ForeignDecibels = -8;

    /// <summary>The part of its power that a ringing string keeps over the history (70 ms). High strings lose up to 50
    /// dB a second, and touched ones more than 100.</summary>
    private const float RingingPowerRatio = 0.45f;
    /// <summary>The part of its power that a touched string keeps over the history.</summary>
    private const float DampedPowerRatio = 0.2f;
    private const int HistoryHops = 6;

    /// <summary>The attack of a strum has left the window when the first eighth of the window has this power relative
    /// to the rest. Before that, damped strings are heard as well.</summary>
    private const float SettledPowerRatio = 0.3f;
    /// <summary>The number of hops that have to pass after the strum has left the window before notes are
    /// reported.</summary>
    private const int HopsToSettle = 5;

    /// <summary>The energy of all silent notes together, relative to the sounding ones. Callers accept a chord if its
    /// notes have at least 0.6 of the energy of all other notes. With this value, one wrong string out of four is
    /// enough to miss that.</summary>
    private const float SilentNotesShare = 1.2f;

    /// <summary>The seconds in which background noise is learned, much longer than the tones of a song that leaks from
    /// headphones. A tone that was learned would hide the string of the same note.</summary>
    private const float NoiseSeconds = 3;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _noiseFloor;
    private readonly PeakList _peaks = new();
    private readonly float[] _thresholds;

    /// <summary>The power at each note. It goes on above the highest note, so that all notes have overtones.</summary>
    private readonly float[] _notePower = new float[NoteCount + OvertoneSemitones[^1]];

    private readonly float[] _presence = new float[NoteCount];
    private readonly bool[] _isOvertone = new bool[NoteCount];
    private readonly float[][] _history =
        [.. Enumerable.Range(0, HistoryHops).Select(static _ => new float[NoteCount])];
    private int _historyIndex;
    private int _settledHops;

    /// <summary>How many strings have had no certain note since the strum, from 0 to 1. It only falls until the next
    /// strum: a string that fades was played all the same. Otherwise a seventh chord whose seventh has faded would turn
    /// into the plain one.</summary>
    private float _unidentifiedStrings = 1;

    /// <summary>How strongly other sounds than ringing strings can be heard, such as damped strings and
    /// voices.</summary>
    private float _foreignPresence;

    public ChordDetector(float rate, int hop)
    {
        _spectrum = new Spectrum(WindowSamples, rate, 4000);
        _noiseFloor = new NoiseFloor(_spectrum, hop / rate);
        _thresholds = new float[_spectrum.Power.Length];
    }

    /// <summary>The power of the background noise.</summary>
    public double NoisePower => _spectrum.NoisePower;

    /// <summary>The power of the whole signal.</summary>
    public double TotalPower => _spectrum.TotalPower;

    /// <summary>How certainly each note sounds, from 0 to 1. Silent notes have a small value. All are 0 while the notes
    /// can't be told apart yet.</summary>
    public ReadOnlySpan<float> Presence => _presence;

    /// <summary>All ringing tones from low to high, including overtones. It is empty while the attack of the strum is
    /// in the window.</summary>
    public ReadOnlySpan<Peak> Tones => IsSettled ? _peaks.Peaks : [];

    /// <summary>Whether the attack of the latest strum has left the window, so that its notes can be told
    /// apart.</summary>
    public bool IsSettled => _settledHops > HopsToSettle;

    /// <summary>Analyses the next hop.</summary>
    /// <param name="history">The latest samples.</param>
    /// <param name="lowest">The lowest note that may be played.</param>
    /// <param name="highest">The highest note that may be played.</param>
    /// <param name="mayBePlaying">Whether the learner may be playing. If not, the noise floor is learned.</param>
    /// <param name="isSteady">Whether the window begins after the latest strum, so that strings can only fade.</param>
    public void Process(SignalHistory history, int lowest, int highest, bool mayBePlaying, bool isSteady)
    {
        _spectrum.Update(history);
        _noiseFloor.Limit(_spectrum);
        if (mayBePlaying)
            _noiseFloor.DiscardPending();
        else
            _noiseFloor.Update(_spectrum, NoiseSeconds);
        _noiseFloor.FillThresholds(_thresholds);
        _peaks.Find(_spectrum, _thresholds);
        Array.Clear(_notePower);
        foreach (var peak in _peaks.Peaks)
        {
            var note = (int)MathF.Round(69 + 12 * MathF.Log2(peak.Frequency / 440));
            if (note >= 0 && note < _notePower.Length)
                _notePower[note] += peak.Power;
        }

        _foreignPresence = 0;
        Array.Clear(_presence);
        var unidentified = FindStrings(lowest, highest);
        WeakenDamped(lowest, highest);
        _settledHops = HasSettled(history.Latest(WindowSamples)) ? _settledHops + 1 : 0;
        _unidentifiedStrings = isSteady && IsSettled ? Math.Min(_unidentifiedStrings, unidentified) : 1;
        if (IsSettled)
            FillSilence(lowest, highest, Math.Min(_unidentifiedStrings, unidentified));
        else
            Array.Clear(_presence);
    }

    /// <summary>Whether the attack of the strum has left the window, so that the beginning of the window sounds like
    /// the rest.</summary>
    private static bool HasSettled(ReadOnlySpan<float> samples) =>
        Level.Power(samples[..(WindowSamples / 8)])
            > SettledPowerRatio * Level.Power(samples[(WindowSamples / 8)..]) + PeakList.SilentPower;

    /// <summary>Estimates how certainly each note is one of the strings.</summary>
    /// <returns>How many strings have no certain note, from 0 to 1.</returns>
    private float FindStrings(int lowest, int highest)
    {
        var loudest = PeakList.SilentPower;
        for (var note = lowest; note <= highest; note++)
            loudest = Math.Max(loudest, _notePower[note]);
        var isOnlyStrings = !_notePower.AsSpan(0, lowest).ContainsAnyExceptInRange(0, MaxPowerBelowStrings * loudest);
        float certainNotes = 0, overtonePresence = PeakList.SilentPower;
        Span<float> topPowers = stackalloc float[StringCount];
        // Voices also have tones below the lowest string, which explain higher ones.
        var minNote = Math.Max(0, lowest - OvertoneSemitones[0]);
        for (var note = minNote; note <= highest; note++)
        {
            var strength = isOnlyStrings && note >= Math.Max(lowest, A3) ? PlayedPower(note, highest)
                : _notePower[note];
            var level = 10 * MathF.Log10(strength / loudest)
                + (note < lowest ? ForeignDecibels : LossPerSemitone * Math.Clamp(A3 - note, 0, A3 - D3));
            _presence[note] = Math.Clamp((level - SilentDecibels) / (PlayedDecibels - SilentDecibels), 0, 1);
            _isOvertone[note] = MayBeOvertone(note, minNote);
            if (_isOvertone[note])
            {
                overtonePresence += _presence[note] *= Likelihood(note);
                continue;
            }

            certainNotes += _presence[note];
            var power = _notePower[note];
            foreach (ref var topPower in topPowers)
            {
                if (power > topPower)
                    (topPower, power) = (power, topPower);
            }
        }

        var unidentified = Math.Clamp(StringCount - certainNotes, 0, 1);
        for (var note = minNote; note <= highest; note++)
        {
            if (_isOvertone[note])
                _presence[note] *= unidentified / overtonePresence;
            else if (note < lowest)
                Weaken(note, 1);
            else if (_notePower[note] < topPowers[^1])
                // A note fainter than four others isn't a string.
                Weaken(note, 1, _notePower[note] / topPowers[^1]);
        }

        return unidentified;
    }

    /// <summary>Returns the power of a note as evidence for a string. Some bodies weaken the fundamental but not the
    /// second partial. Below A3, <see cref="LossPerSemitone"/> compensates for that.</summary>
    private float PlayedPower(int note, int highest)
    {
        var fundamental = _notePower[note];
        // The string a fifth below also has a partial there.
        if (note >= FifthSemitones && _presence[note - FifthSemitones] > 0.5f)
            return fundamental;
        var secondPartial = SecondPartialWeight * _notePower[note + OvertoneSemitones[0]];
        // The second partial may be another string, which has no third partial of this one.
        if (note + OvertoneSemitones[0] <= highest)
            secondPartial = Math.Min(secondPartial, 10 * _notePower[note + OvertoneSemitones[1]]);
        return Math.Max(fundamental, Math.Min(secondPartial, MaxBodyLoss * fundamental));
    }

    private bool MayBeOvertone(int note, int minNote)
    {
        foreach (var distance in OvertoneSemitones)
        {
            if (note - distance >= minNote && !_isOvertone[note - distance] && _presence[note - distance] > 0.5f)
                return true;
        }

        return false;
    }

    /// <summary>Returns the likelihood that a note is a string and not an overtone, by its row of partials. It is right
    /// in nine of ten cases, so the low exponent leaves a share to the others.</summary>
    private float Likelihood(int note) =>
        MathF.Pow((_notePower[note] + PeakList.SilentPower) * (_notePower[note + 12] + PeakList.SilentPower)
            * (_notePower[note + 19] + PeakList.SilentPower), 0.13f);

    /// <summary>Weakens notes that fade too fast to ring, since a finger touches the string. They count as foreign, so
    /// that the chord isn't complete.</summary>
    private void WeakenDamped(int lowest, int highest)
    {
        var earlierPower = _history[_historyIndex];
        for (var note = lowest; note <= highest; note++)
        {
            var keptRatio = _notePower[note] / (earlierPower[note] + PeakList.SilentPower);
            Weaken(note, Math.Clamp((RingingPowerRatio - keptRatio) / (RingingPowerRatio - DampedPowerRatio), 0, 1));
        }

        _notePower.AsSpan(0, NoteCount).CopyTo(earlierPower);
        _historyIndex = (_historyIndex + 1) % HistoryHops;
    }

    /// <summary>Counts a part of a note's presence as a foreign sound instead, which makes the whole chord less
    /// certain.</summary>
    private void Weaken(int note, float part, float weight = 1)
    {
        _foreignPresence += part * weight * _presence[note];
        _presence[note] *= 1 - part;
    }

    /// <summary>Raises the presence of silent notes to a common minimum. It grows with the foreign sounds, and shrinks
    /// if a string has no certain note.</summary>
    private void FillSilence(int lowest, int highest, float unidentified)
    {
        var sum = 0f;
        for (var note = lowest; note <= highest; note++)
            sum += _presence[note];
        var silentPresence = SilentNotesShare / (1 + unidentified) * (sum + _foreignPresence) + _foreignPresence;
        var share = silentPresence / Math.Max(1, highest - lowest + 1 - sum);
        for (var note = lowest; note <= highest; note++)
            _presence[note] = Math.Max(_presence[note], share);
    }
}
