/*
 * Tests the client that reads a table of triggers, reports matching events and carries out effects
 * sent to a learner. The constructor puts a handler before the fake web that answers for the flows
 * host: requests with a body are kept in _told, those without are counted in _reads, and both get
 * _status and _table. Tests set these fields, open the application, track events or store effects
 * in the database, and compare what Told lists.
 */
using System.Net;
using Backend;
using Modules.CloudWorkflows;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;

namespace Tirro.Tests.Sync;

public sealed class WorkflowClientTests : ApplicationTest
{
    private const string Song = """song_play{"level":2}""";

    /// <summary>
    /// One entry for each request body, which may hold several events; Told lists the events one by
    /// one.
    /// </summary>
    private readonly List<JsonNode> _told = [];
    /// <summary>
    /// The answer to every request at the flows host; a key is a trigger pattern and its value says
    /// whom the flow is for.
    /// </summary>
    private string _table = """{"song_play":{"public":true}}""";
    private HttpStatusCode _status = HttpStatusCode.OK;
    private int _reads;

    public WorkflowClientTests()
    {
        // Kept so that requests to other hosts are still answered as before.
        var others = Cloud.Web.Interference!;
        Cloud.Web.Interference = async request =>
        {
            if (request.RequestUri?.Host != CloudHosts.Flows)
                return await others(request);
            if (request.Content is not null)
                lock (_told)
                    _told.Add(JsonNode.Parse(request.Content.ReadAsStringAsync().Result));
            else
                Interlocked.Increment(ref _reads);
            return new(_status) { Content = new StringContent(_table) };
        };
    }

    /// <summary>
    /// Looked up at each use, so after another sign-in it points to the new learner.
    /// </summary>
    private DatabaseReference User => Cloud.Workflows.Root.Child($"tirro/users/{Cloud.Accounts.CurrentUser!.Uid}");

    /// <summary>
    /// Writes each event like a trigger pattern, its name followed by its parameters as JSON, such
    /// as song_play{"n":"1"}.
    /// </summary>
    private IEnumerable<string> Told => _told.SelectMany(static body => body["triggers"].Items)
        .Select(static t => t["event"].AsText + t["environment"].ToJson());

    /// <summary>
    /// A number matches its text, so 2 accepts "2" but not 2.5. Null satisfies the regex ^$ but not
    /// the literal "". The nested pattern ^(a+)+$ has to give false in reasonable time, though a
    /// backtracking matcher would try exponentially many ways to split the run of a's.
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
    [InlineData("""song_play{"level":"regex:^(a+)+$"}""", """{"level":"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa!"}""", false)]
    [InlineData("""song_play{"level":"regex:^$"}""", """{"level":null}""", true)]
    [InlineData("""song_play{"level":""}""", """{"level":null}""", false)]
    [InlineData("song{play", "{}", false)]
    public void ATriggerSaysWhichEventsItWaitsFor(string pattern, string parameters, bool isMatch)
    {
        var trigger = EventTrigger.FromPattern(pattern);
        // Gives the values the types a caller would pass: 2 becomes an int, 2.5 a double, and null
        // stays null.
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
    /// Being a tester lets a learner past a minimum version of 9999 that stops the public, but not
    /// past "archived". An expiry date that can't be read closes the flow.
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
    public void AFlowIsForSomeLearners(string deployment, bool isActive)
    {
        UserIdentity me = new() { Uid = "me" };
        // The learner's ID is put in for ME in upper case, so the tester cases also show that case
        // doesn't matter.
        TriggerTable table = new(
            JsonNode.Parse($$"""{"e":{{deployment.Replace("ME", me.CommonUserId.ToUpperInvariant())}}}"""), me);
        Assert.Equal(isActive, table.Match("e", new Dictionary<string, object?>()).Count == 1);
    }

    /// <summary>
    /// Four of the five keys are unusable: broken JSON, an unclosed group, a backreference and a
    /// missing name. The backreference is escaped twice, for the table and for the pattern inside
    /// its key, and reads (.)\1. The value "bb" would fit it, yet it is left out and logged like
    /// the others.
    /// </summary>
    [Fact]
    public void WhatCannotBeReadLeavesOutOnlyItself()
    {
        _table = """
            { "song_play{no json}": {"public":true}, "song_play{\"a\":\"regex:(\"}": {"public":true},
              "song_play{\"a\":\"regex:(.)\\\\1\"}": {"public":true}, "{}": {"public":true}, "song_play": {"public":true} }
            """;
        Open();
        Track("song_play", ("a", "bb"));
        Assert.Equal(["""song_play{"a":"bb"}"""], Told);
        Assert.Equal(4, Host.Log.Count(static l => l.Text.Contains(" is left out: ")));
    }

    /// <summary>
    /// Parameters go out as text: 1 as "1", true as "True", false and null as "".
    /// </summary>
    [Fact]
    public void EventsOfAMomentLeaveTogetherAndAFailingServerChangesNothing()
    {
        Open();
        Track("song_play", ("n", 1), ("isNew", false), ("isFull", true), ("none", null));
        Assert.Equal(["""song_play{"n":"1","isNew":"","isFull":"True","none":""}"""], Told);
        Assert.Equal(1, _reads);

        (_status, _table) = (HttpStatusCode.InternalServerError, """{"result":"error"}""");
        // More than a day later the table is read again. That read fails, and the events below are
        // still told by the table from before.
        Host.Time.Advance(TimeSpan.FromDays(1.1));
        // Tracked without a step in between, so this event and the next share one request: _told
        // grows by one, Told by two.
        Analytics.Track("song_play", "n", 2);
        Track("song_play", ("n", 3));
        Assert.Equal(2, _reads);
        Assert.Equal(2, _told.Count);
        Assert.Equal(["""song_play{"n":"2"}""", """song_play{"n":"3"}"""], Told.Skip(1));
    }

    /// <summary>
    /// An event still waiting at sign-out is dropped, and so is one tracked while nobody is signed
    /// in; neither may be told under the next learner.
    /// </summary>
    [Fact]
    public void NobodyHearsOfALearnerWhoHasLeft()
    {
        Open();
        Analytics.Track("song_play");
        // A single step, too short for the event to leave before the sign-out.
        Host.Step();
        // Taken before signing out, because User needs a current user.
        var left = User;
        Wait(Cloud.Accounts.SignOutAsync());
        Track("song_play");
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        Host.Step(60);
        Assert.Empty(_told);
        Assert.NotEqual(left, User);

        Track("song_play");
        Assert.Single(_told);
    }

    /// <summary>
    /// Stores one effect of each kind. An unknown type such as Dance is still answered through its
    /// callback, while PingDevice gets no answer. Handled effects are removed from the database,
    /// which keeps them from happening twice.
    /// </summary>
    [Fact]
    public void AnEffectHappensOnceAndItsAnswerGoesBack()
    {
        Open();
        Wait(User.Child("mutable/current-state").SetValueAsync("s1"));
        Ask("""{"type":"SetUserProperty","environment":{"propertyName":"skill","value":3}}""");
        Ask("""{"type":"SendEvent","environment":{"_event":"song_play","lesson":3}}""");
        Ask("""{"type":"Dance","environment":{"x":1},"callback":"danced"}""");
        Ask("""{"type":"PingDevice","callback":"never"}""");
        Ask("""{"type":"Toast","environment":{"message":"Well played!"},"callback":"seen"}""");
        Host.StepUntil(() => Told.Count() == 3);
        // Sorted, since the answers may come in any order.
        Assert.Equal(["danced{}", "seen{}", """song_play{"lesson":"3"}"""], Told.Order());
        Assert.False(Wait(User.Child("mutable/effects").GetValueAsync()).Exists);
        Assert.Equal("3", Wait(Wait(ServiceManager.GetAsync<IWorkflowClient>()).GetUserVariable("skill")));
    }

    /// <summary>
    /// The main button is "ok" in OnButton, which maps it to "more"; that value goes back with the
    /// callback as _pc.
    /// </summary>
    [Fact]
    public void TheButtonOfAPopupDecidesHowItGoesOn()
    {
        Open();
        Ask("""
            {"type":"Popup","callback":"asked","environment":{
              "template":"popup","parameters":{"Title":"One more?","MainButton":"Yes","MainButtonActive":"True"},
              "OnButton":{"ok":"more","button_2":"enough"}}}
            """);
        Host.StepUntil(() => Host.Stage.Scenes.Find("Main") is not null);
        Host.Step(60);
        Host.Click("Main");
        Host.StepUntil(() => _told.Count > 0);
        Assert.Equal(["""asked{"_pc":"more"}"""], Told);
    }

    /// <summary>
    /// A fresh key for each effect keeps one from overwriting another that hasn't been handled yet.
    /// </summary>
    private void Ask(string effect) =>
        Wait(User.Child("mutable/effects").Child($"e{Guid.NewGuid():n}").SetRawJsonValueAsync(effect));

    /// Until it has been told, if anybody wants to hear it.
    private void Track(string name, params IEnumerable<(string Name, object? Value)> parameters)
    {
        Analytics.Track(name, parameters.ToDictionary(static p => p.Name, static p => p.Value));
        // Events are gathered before they are sent; these steps give them time to leave.
        Host.Step(60);
    }
}
