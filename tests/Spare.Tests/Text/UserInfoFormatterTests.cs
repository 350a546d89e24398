/*
 * Checks which texts a formatter reports as the signed-in user changes. The name falls back to the
 * email address while it is empty, and signing out reports null for all three.
 */
using Modules.Init;

namespace Spare.Tests;

public sealed class UserInfoFormatterTests : StageTest
{
    [Fact]
    public void ReportsTheSignedInUser()
    {
        AuthenticatedUser user = new()
        {
            Value = new UserIdentity { Uid = "u", Email = "a@b.example", DisplayName = "" },
        };
        // The question marks tell a reported null from an event that was not raised.
        string? name = "?", uid = "?", either = "?";
        UserInfoFormatter formatter = new()
        {
            OnDisplayNameChanged = { n => name = n }, OnUidChanged = { u => uid = u },
            OnDisplayNameOrEmail = { e => either = e },
            Observable = user,
        };
        Show(new SceneObject("User") { formatter });
        Assert.Equal((null, "u", "a@b.example"), (name, uid, either));
        // The call is not awaited, so the new name has to be reported before it returns.
        user.SetDisplayNameAsync("Ada");
        Assert.Equal(("Ada", "u", "Ada"), (name, uid, either));
        user.Value = null;
        Assert.Equal((null, null, null), (name, uid, either));
    }
}
