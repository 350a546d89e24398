using Tamsil;
using Tamsil.Collections;
using Tamsil.Extensions;

namespace Spare.Tests;

public sealed class CollectionTests
{
    private static readonly ImmutableLinkedList<int> ThreeItems = ImmutableLinkedList<int>.Empty().Add(1).Add(2).Add(3);

    [Fact]
    public void AnImmutableListStartsWithTheLastItem()
    {
        Assert.Equal([2, 1], ThreeItems.Pop());
        Assert.Equal([3, 2, 1], ThreeItems);
        Assert.Equal([1], ThreeItems.Skip(2));
        Assert.True(ThreeItems.Skip(9).IsEmpty());
        Assert.Same(ThreeItems, ThreeItems.Skip(0));
        Assert.Throws<InvalidOperationException>(() => ImmutableLinkedList<int>.Empty().Pop());
    }

    [Fact]
    public void RemovesTheLastOfEqualItems()
    {
        var twice = ThreeItems.Add(1);

        Assert.Equal([3, 2, 1], twice.Remove(1));
        Assert.Equal([1, 3, 1], twice.Remove(2));
        Assert.Same(ThreeItems, ThreeItems.Remove(9));
    }

    [Fact]
    public void ComparesLongListsByTheirItems()
    {
        var range = Enumerable.Range(0, 200_000);
        var (one, other) = (range.ToReverseImmutableLinkedList(), range.ToReverseImmutableLinkedList());

        Assert.Equal(one, other);
        Assert.Equal(one.GetHashCode(), other.GetHashCode());
        Assert.NotEqual(one, other.Remove(0));
    }

    [Fact]
    public void ACycleEndsWhenItsSourceIsEmpty()
    {
        List<int> source = [1, 2];
        List<int> seen = [];
        foreach (var item in source.Cycle())
        {
            seen.Add(item);
            if (seen.Count == 4)
                source = [];
            if (seen.Count == 5)
                break;
        }

        Assert.Equal([1, 2, 1, 2, 1], seen);
        Assert.Empty(Array.Empty<int>().Cycle());
    }

    [Fact]
    public void FunctionsReadTheCurrentCollection()
    {
        Dictionary<string, int> ages = [];
        List<int> numbers = [];
        var (ageOf, numberAt) = (ages.AsFunc(), numbers.AsFunc());

        ages["Mira"] = 7;
        numbers.Add(5);

        Assert.Equal((7, 5), (ageOf("Mira"), numberAt(0)));
        Assert.Throws<KeyNotFoundException>(() => ageOf("Tom"));
        Assert.Throws<ArgumentOutOfRangeException>(() => numberAt(1));
    }

    [Fact]
    public void ConvertsGroupsToPairs() =>
        Assert.Equal(
            [(1, "a"), (1, "b"), (2, "cd")],
            new[] { "a", "cd", "b" }.GroupBy(static text => text.Length).ToEnumerable());

    [Fact]
    public void ComparesIdentifiersByTheirText()
    {
        GeneralIdentifier song = new("song/1");
        IContentIdentifier other = new OtherIdentifier("song/1");

        Assert.Equal(new GeneralIdentifier("song/1"), song);
        Assert.NotEqual(new GeneralIdentifier("Song/1"), song);
        Assert.True(song.Equals(other));
        Assert.Equal(other.GetHashCode(), song.GetHashCode());
        Assert.Equal("GeneralIdentifier { IdentifierString = song/1 }", song.ToString());
    }

    [Fact]
    public void RestoresSavedStatistics()
    {
        SimpleStatistics first = new(), second = new();
        foreach (var x in (double[])[2, 4, 4, 4])
            first.AddDataPoint(x);
        second.Serialized = first.Serialized;
        foreach (var x in (double[])[5, 5, 7, 9])
            second.AddDataPoint(x);

        Assert.Equal((8, 5, 4, 2), (second.Count, second.Mean, second.Variance, second.StdDev));
        Assert.Equal(32 / 7.0, second.SampleVariance, 12);
        second.Reset();
        Assert.Equal((0, 0, 0), (second.Mean, second.Variance, second.SampleStdDev));
    }

    [Fact]
    public void ComparesSequencesByTheirItems()
    {
        Observable<SequenceValue<string[]>> names = new(SequenceValue.From<string[]>(["a", "b"]));
        var changes = 0;
        names.OnValueChanged += _ => changes++;
        names.Value = SequenceValue.From<string[]>(["a", "b"]);
        Assert.Equal(0, changes);
        Assert.Equal(new SequenceValue<string[]>(["a", "b"]).GetHashCode(), names.Value.GetHashCode());
        names.Value = SequenceValue.From<string[]>(["b", "a"]);
        names.Value = SequenceValue.From<string[]>(["b"]);
        Assert.Equal(2, changes);
        Assert.Equal<EnumerableValue<int>>(new ReadOnlyListValue<int>([1, 2]), new ReadOnlyListValue<int>([1, 2]));
    }

    private sealed record OtherIdentifier(string IdentifierString) : ContentIdentifier
    {
        public override string IdentifierString { get; init; } = IdentifierString;

        public override int GetHashCode() => base.GetHashCode();
    }
}
