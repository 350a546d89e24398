using Modules.Init;

namespace Orvo.Tests.Persistence;

public sealed class AuthenticatedUserTests
{
    [Fact]
    public async Task ANewNameIsNotGivenToTheNextUser()
    {
        TaskCompletionSource confirmed = new();
        AuthenticatedUser user = new() { Rename = _ => confirmed.Task, Value = new UserIdentity { Uid = "noa" } };
        var renamed = user.SetDisplayNameAsync("Noa");
        user.Value = new UserIdentity { Uid = "ida", DisplayName = "Ida" };
        confirmed.SetResult();
        await renamed;
        Assert.Equal("Ida", user.Value.DisplayName);
    }
}
