/*
 * Checks the text, digest, date and timestamp helpers by fixed pairs of input and output, with no
 * stage and no state shared between tests. The expected values also record the odd cases, which
 * callers may depend on.
 */
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Orvo.Tests.Util;

public sealed class TextTests
{
    /// <summary>
    /// An underscore goes only between a small letter and a capital after it. That is why
    /// "JSONData" and "level2Up" get none, and "userID" gets one.
    /// </summary>
    [Theory]
    [InlineData("AppStartEvent", "app_start_event")]
    [InlineData("userID", "user_id")]
    [InlineData("JSONData", "jsondata")]
    [InlineData("level2Up", "level2up")]
    [InlineData("Level-Up", "level-up")]
    [InlineData("", "")]
    public void ConvertsToSnakeCase(string text, string expected) => Assert.Equal(expected, text.ToSnakeCase());

    [Fact]
    public void ConvertsTexts()
    {
        // Unlike ToSnakeCase, this one also parts neighbouring capitals.
        Assert.Equal("a_b_c", "ABC".ToUnderscoreCase());
        Assert.Equal("HelloWorld", "hello_world".ToPascalCase());
        // The article goes only if a title follows it, so "Them" and a lone "The" stay whole.
        Assert.Equal(["Beatles", "Them", "The"], new[] { "The Beatles", "Them", "The" }.Select(t => t.SortableTitle()));
        // Each character of the second text is a separator, and two in a row leave an empty entry.
        Assert.Equal(["a", "b", "", "c"], Extensions.Split("a,b;,c", ",;"));
        Assert.Equal("a_b_c", "a__b___c".RemoveAdjacent('_'));
        Assert.Equal("abc", "aabbbc".RemoveAdjacentChars());
        Assert.Equal(
            "['a':'1', 'b':'null']", new Dictionary<string, int?> { ["a"] = 1, ["b"] = null }.ToContentString());
        Assert.Equal("a:1;b:2", ";".Join(new Dictionary<string, int> { ["a"] = 1, ["b"] = 2 }));
        Assert.Equal(
            "{\n      \"a b\":[\n            1,\n            2\n      ]\n}", "{\"a b\": [1, 2]}".ToPrettyJson());
    }

    [Fact]
    public void ComputesDigests()
    {
        Assert.Equal("d41d8cd98f00b204e9800998ecf8427e", "".HashMD5());
        // The lowest digit comes first: 62 is 0 + 1 * 62.
        Assert.Equal("01", new byte[] { 62 }.ToBase62String());
        // The lowest byte comes first too: the bytes make 256, which is 8 + 4 * 62.
        Assert.Equal("84", new byte[] { 0, 1 }.ToBase62String());
        Assert.Equal(11, Enumerable.Repeat((byte)255, 8).ToArray().ToBase62String().Length);
        // A modulus of 0 leaves the hash as it is, 100 leaves 87 of 3687, and -1 leaves no
        // remainder.
        Assert.Equal((3687, 87, 0), ("ab".HashModular(0), "ab".HashModular(100), "ab".HashModular(-1)));
        Assert.NotEqual(UniqueIdentifier.Generate(), UniqueIdentifier.Generate());
    }

    [Fact]
    public void FormatsAndParsesDates()
    {
        DateTime utc = new(2024, 3, 5, 14, 7, 9, 123, DateTimeKind.Utc);
        Assert.Equal("2024-03-05T14:07:09.1230000Z", utc.ToRoundTripString());
        Assert.Equal(
            (utc, DateTimeKind.Utc),
            (utc.ToRoundTripString().ToRoundTripDateTime(), utc.ToRoundTripString().ToRoundTripDateTime().Kind));
        Assert.Equal("2024-03-05 14:07:09", utc.ToStandardizedString());
        // The standardized form has no milliseconds, so the 123 of the input must be cut off
        // before comparing.
        Assert.Equal(utc.TruncateToSeconds(), utc.ToStandardizedString().ToStandardizedDateTime());
        Assert.Throws<FormatException>(() => "2024-03-05".ToStandardizedDateTime());
        // Only whole units are shown, without rounding: the half day and the 59 seconds are
        // dropped.
        Assert.Equal("4 Days", TimeSpan.FromDays(4.5).ToPrettyTimeLeft());
        Assert.Equal("7h 5m", new TimeSpan(7, 5, 59).ToPrettyTimeLeft());
    }

    [Fact]
    public void UniqueTimestampsNeverRepeat()
    {
        var stamps = Enumerable.Range(0, 50).Select(_ => Orvo.Core.Utility.Util.UniqueTimestamp).ToList();
        // Equal to its own sorted, distinct copy means strictly rising, even when the values are
        // taken faster than a clock ticks.
        Assert.Equal(stamps.Distinct().Order(), stamps);
    }
}
