/*
 * Checks the calculations behind workflows without running a graph: deadlines, comparisons,
 * cohorts and the stored state. Each test builds the object in question from JSON or plain
 * dictionaries and compares its result with a fixed value. Only the deadlines depend on the host,
 * whose time zone is set to New York.
 */
using System.Globalization;
using Orvo.Workflow;
using Orvo.Workflow.Instructions;
using Orvo.Workflow.V1;

namespace Tirro.Tests;

/// <summary>The calculations of workflows with times, texts and cohorts.</summary>
public sealed class WorkflowUnitTests : StageTest
{
    /// <summary>A Wednesday in New York, which is four hours behind, and then the night in which daylight saving time
    /// ends.</summary>
    [Theory]
    [InlineData("2030-05-15T22:00", """{ "timeFromNow": "1 week 2 days" }""", "2030-05-24T22:00")]
    [InlineData("2030-05-15T22:00", """{ "timeFromNow": "-90 min" }""", "2030-05-15T20:30")]
    [InlineData("2030-05-15T02:00", """{ "timeOfDay": "23:00" }""", "2030-05-15T03:00")]
    [InlineData("2030-05-15T22:00", """{ "timeOfDay": "09:00" }""", "2030-05-16T13:00")]
    [InlineData("2030-05-15T22:00", """{ "timeOfDay": "9:00" }""", "2030-05-15T22:00")]
    [InlineData("2030-05-15T22:00", """{ "timeOfDay": "25:70" }""", "2030-05-15T22:00")]
    [InlineData("2030-05-15T22:00", """{ "dayOfWeek": "Monday, Friday", "timeOfDay": "08:00" }""", "2030-05-17T12:00")]
    [InlineData("2030-06-15T22:00", """{ "dayOfMonth": 31 }""", "2030-06-30T22:00")]
    [InlineData("2030-05-15T22:00", """{ "date": "2031-01-01T00:00:00Z" }""", "2031-01-01T00:00")]
    [InlineData("2030-05-15T22:00", """{ "date": "2001-01-01T00:00:00Z" }""", "2030-05-15T22:00")]
    [InlineData("2030-05-15T22:00", """{ "dailyWindowOpen": 9, "dailyWindowClose": 17 }""", "2030-05-16T13:00")]
    [InlineData("2030-05-15T22:00", """{ "dailyWindowOpen": 24, "dailyWindowClose": 30 }""", "2030-05-15T22:00")]
    [InlineData("2030-05-17T22:00", """
        { "weeklyWindow": [false, true, true, true, true, true, false], "dailyWindowOpen": 9, "dailyWindowClose": 17 }
        """, "2030-05-20T13:00")]
    [InlineData("2030-05-15T22:00", """{ "weeklyWindow": [false, 0, 0, 0, 0, 0, 0] }""", "2030-05-15T22:00")]
    [InlineData("2030-11-03T05:30", """{ "timeFromNow": "1h" }""", "2030-11-03T06:30")]
    public void ComputesDeadlinesInTheLocalTimeZone(string now, string fields, string expected)
    {
        // Start and result are in UTC, but the fields are meant locally. At 22:00 UTC it is 18:00
        // in New York, so "09:00" has passed and the result is the next morning, 13:00 UTC.
        // Malformed values such as "9:00", "25:70" or an opening hour of 24 leave the start
        // unchanged, and day 31 becomes 30 in June.
        Host.Time.Zone = TimeZoneInfo.FindSystemTimeZoneById("America/New_York");
        FiberLocalExecutionEngine engine = new([], new Dictionary<string, IWorkflowNode>(), Utc(now));
        // The weekly window begins with Sunday: from Friday evening, the next open day is Monday
        // the 20th. When daylight saving time ends, 05:30 plus one hour is 06:30 UTC, although
        // local clocks show 01:30 both times.
        Assert.Equal(Utc(expected), new Deadline(new(JsonNode.Parse(fields))).ComputeDeadline(engine));
    }

    /// <summary>
    /// The operator decides how both texts are read: 10 is greater than 9 as a number, but smaller
    /// as a text because "1" sorts before "9". Numbers are compared without tolerance. With "abc",
    /// even "not equal" is false, while the unreadable date "never" counts as earlier.
    /// </summary>
    [Theory]
    [InlineData("10", Opcode.NumberGt, "9", true)]
    [InlineData("10", Opcode.StringGt, "9", false)]
    [InlineData("1", Opcode.NumberEq, "1.0", true)]
    [InlineData("0.30000000000000004", Opcode.NumberEq, "0.3", false)]
    [InlineData("abc", Opcode.NumberNe, "0", false)]
    [InlineData("a", Opcode.StringLe, "a", true)]
    [InlineData("row the boat", Opcode.StringContains, "the", true)]
    [InlineData("row the boat", Opcode.StringRegex, "^r.*t$", true)]
    [InlineData("2024-01-31T10:00:00Z", Opcode.DateLt, "2024-02-01T00:00:00Z", true)]
    [InlineData("never", Opcode.DateLt, "2024-02-01T00:00:00Z", true)]
    public void ComparesTextsByTheirOperator(string left, Opcode operation, string right, bool holds) =>
        Assert.Equal(holds, new BinaryExpression(operation).IsTrueFor(left, right));

    [Fact]
    public void AssignsLearnersToCohortsByWeight()
    {
        // The extra fields are inserted behind "testers", so they have to begin with a comma.
        ExperimentAssign Experiment(string more = "") => new(new(JsonNode.Parse(
            $$"""{ "variant": { "a": 1, "none": 0, "b": 3 }, "testers": { "tess": "c" } {{more}} }""")));
        var cohorts = Enumerable.Range(0, 4000).Select(static i => $"user{i * 7919}")
            .Select(Experiment().GetCohortFor).CountBy(static c => c ?? "").ToDictionary();
        // A learner without a cohort would be counted under an empty key, so these two keys also
        // prove that everyone was assigned and that the weight 0 was never drawn.
        Assert.Equal(["a", "b"], cohorts.Keys.Order());
        // With weights 1 and 3, "a" should get a quarter of 4000, about 1000.
        Assert.InRange(cohorts["a"], 900, 1100);
        Assert.Equal(Experiment().GetCohortFor("6N8Us7AKeC4"), Experiment().GetCohortFor("6N8Us7AKeC4"));
        Assert.Null(Experiment(", \"coverage\": 0").GetCohortFor("6N8Us7AKeC4"));
        // Testers are exempt from the coverage, and their cohort needn't be one of the variants.
        Assert.Equal("c", Experiment(", \"coverage\": 0").GetCohortFor("tess"));
    }

    [Fact]
    public void ReadsAStateByPathAndOmitsEmptyValues()
    {
        Dictionary<string, object?> stored = new()
        {
            ["global"] = new Dictionary<string, object?> { ["level"] = "2", ["former"] = null },
            ["flow"] = new Dictionary<string, object?>(), ["list"] = new List<object?> { null, true },
        };
        State state = new(stored);
        stored["global"] = "changed since";
        // The later change to the dictionary must not show here. Null and empty entries are left
        // out, and a list becomes a map by index, so true keeps its index 1 although the null
        // before it is gone.
        Assert.Equal("{'global': {'level': '2'}, 'list': {'1': True}}", State.StateToString(state.Root));
        Assert.Equal("2", state.Get<string>("global", "level"));
        // A value of another type gives null and is not converted to text.
        Assert.Null(state.Get<string>("list", "1"));
        Assert.Null(state.Get("global", "level"));
        Assert.Equal("new", state.GetOrCreate(static () => "new", "flow", "w", "count"));
        // The first call created the missing levels and stored its value, so this factory has no
        // effect.
        Assert.Equal("new", state.GetOrCreate(static () => "other", "flow", "w", "count"));
        Assert.Null(State.CloneState(new Dictionary<string, object?> { ["a"] = null }));
    }

    /// <summary>
    /// Both styles together keep the result in UTC, whatever the time zone of the computer that
    /// runs the tests.
    /// </summary>
    private static DateTime Utc(string text) =>
        DateTime.Parse(
            text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);
}
