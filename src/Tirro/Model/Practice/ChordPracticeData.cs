/*
 * Holds chord groups with their tuning and compares them by content, since a record's generated
 * equality would compare the lists by reference.
 */
using Orvo.Music.Instrument;

namespace Tirro.Model;

/// <summary>The groups of chords to practise. Two instances are equal if they have the same groups.</summary>
public sealed record ChordPracticeData(IReadOnlyList<IReadOnlyList<string>> Chords, TuningType TuningType)
{
    public ChordPracticeData() : this([], TuningType.Standard) { }

    /// <summary>
    /// The counts must match first, because Zip stops at the shorter list and would ignore further
    /// groups.
    /// </summary>
    public bool Equals(ChordPracticeData? other) =>
        ReferenceEquals(this, other)
        || (other is not null && TuningType == other.TuningType && Chords.Count == other.Chords.Count
        && Chords.Zip(other.Chords).All(static groups => groups.First.SequenceEqual(groups.Second)));

    /// <summary>
    /// Ignores group borders: [C, G] [F] and [C] [G, F] share a hash, but Equals tells them apart.
    /// </summary>
    public override int GetHashCode()
    {
        HashCode hash = new();
        hash.Add(TuningType);
        foreach (var chord in Chords.SelectMany(static group => group))
            hash.Add(chord);
        return hash.ToHashCode();
    }

    public override string ToString() =>
        $"{TuningType}: {string.Join(' ', Chords.Select(static group => string.Join(',', group)))}";
}
