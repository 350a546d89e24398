/*
 * Checks how tracked events reach the remote workflows and how the effects they request come back.
 * The constructor puts an interceptor before the cloud's web requests; it answers the workflow
 * host from _table and _status and records what is posted. A test that needs other triggers sets
 * _table before Open, then tracks events or writes effects to the user's database node.
 * AssertEvents steps the host until the posts arrive, and _checked carries the number of events
 * already compared from one call to the next.
 */
using System.Collections.Concurrent;
using System.Net;
using Backend;
using Modules.CloudWorkflows;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Tirro.Tests;

public sealed class WorkflowClientTests : ApplicationTest
{
    private const string Song = """song_play{"level":2}""";

    private readonly ConcurrentQueue<JsonNode> _requests = [];
    private string _table = """{"song_play":{"public":true}}""";
    private HttpStatusCode _status = HttpStatusCode.OK;
    private int _reads;
    private int _checked;

    public WorkflowClientTests()
    {
        var others = Cloud.Web.Interceptor!;
        Cloud.Web.Interceptor = async request =>
        {
            if (request.RequestUri?.Host != CloudHosts.Flows)
                return await others(request);
            // A body marks a post of events, its absence a read of the trigger table. Both get the
            // same answer, so _status and _table also decide how a post ends.
            if (request.Content is not null)
                _requests.Enqueue(JsonNode.Parse(await request.Content.ReadAsStringAsync()));
            else
                Interlocked.Increment(ref _reads);
            return new(_status) { Content = new StringContent(_table) };
        };
    }

    private DatabaseReference User => Cloud.Workflows.Root.Child($"tirro/users/{Cloud.Accounts.CurrentUser!.Uid}");

    /// <summary>
    /// Flattens the posted bodies, in order of arrival, into texts such as song_play{"n":"1"}. It
    /// is evaluated anew on each enumeration, so polling it sees later requests.
    /// </summary>
    private IEnumerable<string> SentEvents => _requests.SelectMany(static body => body["triggers"].Items)
        .Select(static t => t["event"].AsText + t["environment"].ToJson());

    /// <summary>
    /// Plain values are compared by their text: 2 accepts the string "2" but not 2.5. A "regex:"
    /// value is searched in the text, where null counts as empty, while the plain pattern ""
    /// rejects null. The nested quantifier in ^(a+)+$ would cost a backtracking matcher exponential
    /// time on the long run of letters.
    /// </summary>
    [Theory]
    [InlineData("song_play", "{}", true)]
    [InlineData(" song_play " + """{"level":2}""", """{"level":2}""", true)]
    [InlineData(Song, """{"level":"2"}""", true)]
    [InlineData(Song, """{"level":2.5}""", false)]
    [InlineData(Song, "{}", false)]
    [InlineData("""song_play{"level":true}""", """{"level":true}""", true)]
    [InlineData("""song_play{"level":"regex:^beg"}""", """{"level":"beginner"}""", true)]
    [InlineData("""song_play{"level":"regex:^beg"}""", """{"level":"abeg"}""", false)]
    [InlineData(
        """song_play{"level":"regex:^(a+)+$"}""", """{"level":"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa!"}""", false)]
    [InlineData("""song_play{"level":"regex:^$"}""", """{"level":null}""", true)]
    [InlineData("""song_play{"level":""}""", """{"level":null}""", false)]
    [InlineData("song{play", "{}", false)]
    public void MatchesEventsByTheirParameters(string pattern, string parameters, bool isMatch)
    {
        var trigger = EventTrigger.FromPattern(pattern);
        // Only a number with a point becomes a double, so 2 arrives as an int. The cast in the
        // last arm makes object the type of the switch, and each arm boxes its own value.
        var values = JsonNode.Parse(parameters).Members.ToDictionary(static m => m.Key, static m => m.Value.Kind switch
        {
            JsonKind.Number when m.Value.AsText.Contains('.') => m.Value.AsDouble,
            JsonKind.Number => m.Value.AsInt,
            JsonKind.Boolean => m.Value.AsBool,
            JsonKind.Null => null,
            _ => (object?)m.Value.AsText,
        });
        Assert.Equal(isMatch, trigger.EventName == "song_play" && trigger.MatchDimensions(values));
    }

    /// <summary>
    /// A tester gets the flow even with a minimum version of 9999, which stops a public flow, but
    /// not once it is archived. A date that can't be read, such as "soon", keeps the flow from
    /// running.
    /// </summary>
    [Theory]
    [InlineData("""{"public":true}""", true)]
    [InlineData("{}", false)]
    [InlineData("""{"public":true,"archived":true,"testers":["ME"]}""", false)]
    [InlineData("""{"testers":["ME"],"minimum_version":"9999"}""", true)]
    [InlineData("""{"public":true,"minimum_version":"9999"}""", false)]
    [InlineData("""{"public":true,"minimum_version":"0.1"}""", true)]
    [InlineData("""{"public":true,"maximum_version":"0.1"}""", false)]
    [InlineData("""{"public":true,"launch_date":"2100-01-01T00:00:00Z"}""", false)]
    [InlineData("""{"public":true,"expiry_date":"2001-01-01T00:00:00Z"}""", false)]
    [InlineData("""{"public":true,"expiry_date":"soon"}""", false)]
    public void RunsAFlowOnlyWhereItIsDeployed(string deployment, bool isActive)
    {
        UserIdentity me = new() { Uid = "me" };
        TriggerTable table = new(
            JsonNode.Parse($$"""{"e":{{deployment.Replace("ME", me.CommonUserId.ToUpperInvariant())}}}"""), me);
        Assert.Equal(isActive, table.Match("e", new Dictionary<string, object?>()).Count == 1);
    }

    [Fact]
    public void SkipsInvalidTriggers()
    {
        // Four of the five are invalid: no JSON, an unclosed group, a backreference and an empty
        // name. The key is JSON within JSON, hence the four backslashes; decoded twice, the regex
        // is (.)\1, which would fit the tracked "bb".
        _table = """
            { "song_play{no json}": {"public":true}, "song_play{\"a\":\"regex:(\"}": {"public":true},
              "song_play{\"a\":\"regex:(.)\\\\1\"}": {"public":true}, "{}": {"public":true},
              "song_play": {"public":true} }
            """;
        Open();
        Analytics.Track("song_play", "a", "bb");
        AssertEvents("""song_play{"a":"bb"}""");
        Assert.Equal(4, Host.Log.Count(static l => l.Text.Contains(" is left out: ")));
    }

    [Fact]
    public void BatchesEventsAndKeepsTheTriggersWhenTheServerFails()
    {
        Open();
        // Values go out as text: 1 as "1", true as "True", false and null both as empty text.
        Analytics.Track("song_play", new() { ["n"] = 1, ["isNew"] = false, ["isFull"] = true, ["none"] = null });
        AssertEvents("""song_play{"n":"1","isNew":"","isFull":"True","none":""}""");
        Assert.Equal(1, _reads);

        (_status, _table) = (HttpStatusCode.InternalServerError, """{"result":"error"}""");
        // After more than a day the table is read once more. That read fails, yet the events still
        // match the triggers of the first one, and both leave in a single post, which makes two
        // posts in all.
        Host.Time.Advance(TimeSpan.FromDays(1.1));
        Analytics.Track("song_play", "n", 2);
        Analytics.Track("song_play", "n", 3);
        AssertEvents("""song_play{"n":"2"}""", """song_play{"n":"3"}""");
        Assert.Equal((2, 2), (_reads, _requests.Count));
    }

    [Fact]
    public void DiscardsUnsentEventsAfterALogout()
    {
        Open();
        Analytics.Track("song_play", "n", 1);
        AssertEvents("""song_play{"n":"1"}""");
        Analytics.Track("song_play", "n", 2);
        // After this single step event 2 must still be unsent when the user signs out; event 3 is
        // tracked while nobody is signed in.
        Host.Step();
        Wait(Cloud.Accounts.SignOutAsync());
        Host.Step();
        Analytics.Track("song_play", "n", 3);
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        Host.Step(60);
        Analytics.Track("song_play", "n", 4);
        AssertEvents("""song_play{"n":"4"}""");
    }

    [Fact]
    public void RunsEachEffectOnceAndReturnsItsResult()
    {
        Open();
        Wait(User.Child("mutable/current-state").SetValueAsync("s1"));
        SendEffect("""{"type":"SetUserProperty","environment":{"propertyName":"skill","value":3}}""");
        SendEffect("""{"type":"SendEvent","environment":{"_event":"song_play","lesson":3}}""");
        // An unknown type still answers with its callback, but without its environment, whereas
        // PingDevice must not answer.
        SendEffect("""{"type":"Dance","environment":{"x":1},"callback":"danced"}""");
        SendEffect("""{"type":"PingDevice","callback":"never"}""");
        SendEffect("""{"type":"Toast","environment":{"message":"Well played!"},"callback":"seen"}""");
        AssertEvents("danced{}", "seen{}", """song_play{"lesson":"3"}""");
        Assert.False(Wait(User.Child("mutable/effects").GetValueAsync()).Exists);
        Assert.Equal("3", Wait(Wait(ServiceManager.GetAsync<IWorkflowClient>()).GetUserVariable("skill")));
    }

    [Fact]
    public void TheButtonOfAPopupSelectsTheNextNode()
    {
        Open();
        SendEffect("""
            {"type":"Popup","callback":"asked","environment":{
              "template":"popup","parameters":{"Title":"One more?","MainButton":"Yes","MainButtonActive":"True"},
              "OnButton":{"ok":"more","button_2":"enough"}}}
            """);
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        Host.Step(60);
        // The main button selects the "ok" entry of OnButton, whose value "more" comes back as
        // "_pc" in the callback.
        Host.Click("Main");
        AssertEvents("""asked{"_pc":"more"}""");
    }

    /// <summary>
    /// A random key for each call keeps effects sent in a row from overwriting each other.
    /// </summary>
    private void SendEffect(string effect) =>
        Wait(User.Child("mutable/effects").Child($"e{Guid.NewGuid():n}").SetRawJsonValueAsync(effect));

    /// <summary>Checks the events that the server receives from now on.</summary>
    private void AssertEvents(params string[] events)
    {
        // Waits for the expected number and then 30 steps more, so that surplus events are caught
        // too. The received events are sorted before the comparison, so callers must list theirs
        // in sorted order.
        Host.StepUntil(() => SentEvents.Count() >= _checked + events.Length);
        Host.Step(30);
        Assert.Equal(events, SentEvents.Skip(_checked).Order());
        _checked += events.Length;
    }
}
