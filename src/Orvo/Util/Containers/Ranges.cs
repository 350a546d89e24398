/*
 * Describes spans between two ends, for dates and for numbers. Only the ends are stored: lengths
 * are computed from them, and setting a length moves End while Begin stays. Nothing checks that
 * Begin comes before End, so lengths can be negative.
 */
namespace Orvo.Core.Container;

public interface IDateRange
{
    DateTime Begin { get; }
    DateTime End { get; }
    TimeSpan Duration { get; }
}

public class DateRange : IDateRange
{
    public DateTime Begin { get; set; }
    public DateTime End { get; set; }
    public TimeSpan Duration => End - Begin;
}

public interface ImmutableRange<out T>
{
    T Begin { get; }
    T End { get; }
    T Length { get; }
}

public interface Range<T> : ImmutableRange<T>
{
    new T Begin { get; set; }
    new T End { get; set; }

    /// <summary>The length. Setting it changes the end.</summary>
    new T Length { get; set; }

    /// <summary>
    /// The setters need new properties that hide the read-only ones; these forward the read-only
    /// view to them.
    /// </summary>
    T ImmutableRange<T>.Begin => Begin;
    T ImmutableRange<T>.End => End;
    T ImmutableRange<T>.Length => Length;
}

public class IntRange(int begin, int end) : Range<int>
{
    public int Begin { get; set; } = begin;
    public int End { get; set; } = end;

    public int Length
    {
        // Wraps on overflow: from int.MinValue to int.MaxValue the length is -1, and setting -1
        // gives the same End back.
        get => unchecked(End - Begin);
        set => End = unchecked(Begin + value);
    }
}

public class FloatRange(float begin, float end) : Range<float>
{
    public float Begin { get; set; } = begin;
    public float End { get; set; } = end;

    public float Length
    {
        get => End - Begin;
        set => End = Begin + value;
    }

    /// <summary>
    /// Both ends are included. Begin is tested first, so with Begin 5 and End 1 a value of 3 gives
    /// 5.
    /// </summary>
    public float Clamp(float v) => v < Begin ? Begin : v > End ? End : v;
}
