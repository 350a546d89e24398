/*
 * Tests messages that are sent directly or by scheduled tasks, from the call or queue entry up to
 * the receiving device. Prepare must run before Schedule, since it signs a user in and stores the
 * token and the state that the task refers to. The tests then step the shared clock past the due
 * time and wait until the handlers have collected the texts. A message that must not arrive is
 * mostly followed by one that must, so that its absence shows in the list.
 */
namespace Backend.Tests;

public class SchedulerTests : DevicesTest
{
    private readonly SteppedTime _time = new();

    [Fact]
    public async Task SendsAMessageOnceOnTimeIfItsConditionHolds()
    {
        List<string?> heard = [];
        var cloud = Listen("a");
        await Prepare(cloud);
        // Of the two tasks due after an hour, only the one that expects "waits" matches the stored
        // state. The later two expect different states, and the state changes before they are due.
        await Schedule(cloud, "waits", "Practise!", hours: 1);
        await Schedule(cloud, "has moved on", "Too late", hours: 1);
        await Schedule(cloud, "waits", "No longer true", hours: 24);
        await Schedule(cloud, "elsewhere", "Next day", hours: 25);
        await cloud.SettleAsync();
        Assert.Empty(heard);

        // No device runs when the message is due. Then several start.
        Close(cloud);
        // Two hours pass the first pair of tasks, but not those at 24 and 25 hours.
        _time.Now = _time.Now.AddHours(2);
        // Several devices could each send the due message. The exact list at the end shows that it
        // was sent once.
        foreach (var device in new[] { "b", "c", "d" })
            Open(device, _time);
        cloud = Listen("a");
        // Devices that have just connected may first change the condition.
        await cloud.SettleAsync();
        Assert.Empty(heard);
        // Two more minutes end the wait that the newly connected devices keep before they send.
        _time.Now = _time.Now.AddMinutes(2);
        await Until(() => heard.Count == 1);
        // From now on the task at 24 hours no longer holds and the one at 25 hours does. Both
        // become due in the next step, so only their conditions decide.
        await State(cloud).Child("fib/f1/_pc").SetValueAsync("elsewhere");
        _time.Now = _time.Now.AddDays(2);
        await Until(() => heard.Count == 2);
        Assert.Equal(["Practise!", "Next day"], heard);

        Cloud Listen(string device)
        {
            var opened = Open(device, _time);
            // The lock keeps additions apart if handlers run on several threads.
            opened.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
            return opened;
        }
    }

    [Fact]
    public async Task DeliversAllWaitingMessagesInOrder()
    {
        var (a, b) = (Open("a"), Open("b"));
        var token = await a.Messaging.GetTokenAsync();
        await b.SettleAsync();
        // The lengths cycle from 0 to 24000 added letters: text 13 has 13 % 7 * 4000 = 24000 of
        // them, text 14 has none. Together they exceed 500000 characters, and each text is sent
        // twice, as body and as data.
        List<string?> texts = [.. Enumerable.Range(0, 45).Select(static i => $"{i}" + new string('x', i % 7 * 4000))];
        foreach (var text in texts)
            await b.Messaging.SendAsync(token, new(null, text, new Dictionary<string, string> { ["more"] = text! }));
        List<string?> heard = [];
        // The handler is added only after everything was sent, so the messages have to wait for
        // it.
        a.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        await Until(() => heard.Count >= texts.Count);
        Assert.Equal(texts, heard);
    }

    [Fact]
    public async Task ATaskCannotSendToATopic()
    {
        var (a, b) = (Open("a", _time), Open("b", _time));
        List<string?> heard = [];
        b.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        await b.Messaging.SubscribeAsync("news");
        await Prepare(a);
        // A task finds its receiver at this path, which now holds the name of a topic instead of a
        // token.
        await State(a).Child("fcm_token").SetValueAsync("news");
        await Schedule(a, "waits", "From a stranger", hours: 1);
        _time.Now = _time.Now.AddHours(2);
        await a.SettleAsync();
        // The direct message proves that b does receive this topic. The task was due an hour
        // earlier, so its text would be in the list too if it had been sent.
        await a.Messaging.SendAsync("news", new("", "News", new Dictionary<string, string>()));
        await Until(() => heard.Count > 0);
        Assert.Equal(["News"], heard);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ADeviceReceivesNoMessagesOfFormerUsers(bool isFollowed)
    {
        var a = Open("a", _time);
        List<string?> heard = [];
        a.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        await Prepare(a);
        await Schedule(a, "waits", "Where were we?", hours: 1);
        // The next user either replaces the first at once or comes only after the first task was
        // due.
        if (isFollowed)
            await Prepare(a);
        else
            await a.Accounts.SignOutAsync();
        // A sign-out doesn't wait for a server.
        await a.SettleAsync();
        _time.Now = _time.Now.AddHours(2);
        await a.SettleAsync();
        if (!isFollowed)
            await Prepare(a);
        // This message shows that the device still receives, so the missing first one isn't due to
        // a lost connection.
        await Schedule(a, "waits", "For whoever is here", hours: 1);
        _time.Now = _time.Now.AddHours(2);
        await Until(() => heard.Count > 0);
        Assert.Equal(["For whoever is here"], heard);
    }

    [Fact]
    public async Task TasksCanBePostponedAndBeDueTogether()
    {
        var a = Open("a", _time);
        List<string?> heard = [];
        a.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        await Prepare(a);
        await Task.WhenAll(Enumerable.Range(0, 120).Select(i => Schedule(a, "waits", $"{i}", hours: 2)));
        // Written straight into the queue instead of through Schedule, because a known key is
        // needed to change the task later.
        Dictionary<string, object?> task = new()
        {
            ["uid"] = a.Accounts.CurrentUser!.Uid, ["workflow"] = State(a).Url,
            ["payload"] = new Dictionary<string, object?> { ["body"] = "put off" },
        };
        // The second write replaces the first under the same key, which moves the task from one
        // hour to five.
        foreach (var hours in new[] { 1, 5 })
        {
            task["date"] = _time.Now.AddHours(hours).ToString("O");
            await a.Database.Root.Child("queue-v1/t1").SetValueAsync(task);
        }

        // After three hours the 120 tasks are due, and so would be the postponed one if its first
        // date still counted. It follows at six hours.
        _time.Now = _time.Now.AddHours(3);
        await Until(() => heard.Count == 120);
        Assert.DoesNotContain("put off", heard);
        _time.Now = _time.Now.AddHours(3);
        await Until(() => heard.Count == 121);
        Assert.Equal("put off", heard[^1]);
    }

    [Fact]
    public async Task ATaskRunsOnlyForTheUserWhoAddedIt()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        Dictionary<string, object?> task = new()
        {
            ["uid"] = a.Accounts.CurrentUser!.Uid, ["date"] = "2090-01-01T00:00:00Z",
        };
        var queue = "queue-v1/t1";
        // The task names a as its user, so b may not add it.
        await Fails(CloudError.PermissionDenied, b.Database.Root.Child(queue).SetValueAsync(task));
        await a.Database.Root.Child(queue).SetValueAsync(task);
        await Fails(CloudError.PermissionDenied, b.Database.Root.Child(queue).RemoveValueAsync());
        await Fails(CloudError.PermissionDenied, b.Database.Root.Child("queue-v1").GetValueAsync());
        await a.Database.Root.Child(queue).RemoveValueAsync();
        // Removing a task that is already gone succeeds as well.
        await a.Database.Root.Child(queue).RemoveValueAsync();
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(3)]
    public async Task CorrectsForTheWrongClockOfADevice(int days)
    {
        var a = Open("a", _time);
        List<string?> heard = [];
        a.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        await Prepare(a);
        // With days = 3 the device believes it is 18 May, 10:00, and asks for 12:00 that day. Its
        // own time is sent along, so the difference of two hours counts and the message is due on
        // 15 May at 12:00. Taken literally, it would come days late, or at once with days = -3.
        await Schedule(a, "waits", "In two hours", hours: 2, _time.Now.AddDays(days));
        await Schedule(a, "waits", "In an hour", hours: 1);
        _time.Now = _time.Now.AddMinutes(90);
        await Until(() => heard.Count > 0);
        Assert.Equal(["In an hour"], heard);
        _time.Now = _time.Now.AddHours(1);
        await Until(() => heard.Count == 2);
    }

    /// <summary>Stores a waiting workflow, with the token of the device that it wakes.</summary>
    private static async Task Prepare(Cloud cloud)
    {
        await cloud.Accounts.SignInAnonymouslyAsync();
        await State(cloud).Child("fcm_token").SetValueAsync(await cloud.Messaging.GetTokenAsync());
        await State(cloud).Child("fib/f1/_pc").SetValueAsync("waits");
    }

    /// <summary>
    /// Depends on the current user, so the same call leads elsewhere after another sign-in.
    /// </summary>
    private static DatabaseReference State(Cloud cloud) =>
        cloud.Workflows.Root.Child($"tov/v1/users/{cloud.Accounts.CurrentUser!.Uid}");

    /// <summary>
    /// Asks for a message that is sent only if the workflow's state equals the expected value. The
    /// token stays null because tokenPath names where it is stored. Without itsClock, the due time
    /// counts from the test's clock and no device time is sent.
    /// </summary>
    private Task Schedule(
        Cloud cloud, string expected, string body, int hours, DateTimeOffset? itsClock = null)
    {
        var user = $"/tov/v1/users/{cloud.Accounts.CurrentUser!.Uid}";
        return cloud.Functions.CallAsync("messaging_schedule", new Dictionary<string, object?>
        {
            ["payload"] = new Dictionary<string, object?>
            {
                ["token"] = null, ["notification"] = new Dictionary<string, object?> { ["body"] = body },
            },
            ["key"] = $"{user}/fib/f1/_pc",
            ["expectedValue"] = expected,
            ["tokenPath"] = $"{user}/fcm_token",
            ["timeToSend"] = (itsClock ?? _time.Now).AddHours(hours).ToString("O"),
            ["now"] = itsClock?.ToString("O"),
        });
    }
}
