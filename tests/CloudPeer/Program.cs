using Backend;

// CloudPeer CLOUD-FILE DEVICE-FOLDER
// A second device in a process of its own, to be killed at any moment. It answers "ping" with "pong", and writes pairs
// of equal numbers and counts as fast as it can, telling each number once it was committed.
using Cloud cloud = new(new(args[0], args[1]));
await cloud.Accounts.SignInAnonymouslyAsync();
var root = cloud.Database.Root.Child("peers");
root.Child("ping").ValueChanged += ping => root.Child("pong").SetValueAsync(ping.Snapshot?.Value);
for (var i = 1L; ; i++)
{
    await root.UpdateChildrenAsync(new Dictionary<string, object?> { ["left"] = i, ["right/deep"] = i });
    await root.Child("count").RunTransaction(count => TransactionResult.Success((long)(count ?? 0L) + 1));
    Console.WriteLine(i);
    await Task.Delay(1);
}
