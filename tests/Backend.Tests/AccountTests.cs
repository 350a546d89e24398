using System.Text.RegularExpressions;

namespace Backend.Tests;

public sealed class AccountTests : CloudTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "six strings? no, four");

    [Fact]
    public async Task TheUserStaysSignedInOverARestart()
    {
        var cloud = await SignedIn("a");
        var uid = cloud.Accounts.CurrentUser!.Uid;
        Close(cloud);
        cloud = Open("a");
        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        await cloud.Accounts.SignOutAsync();
        Close(cloud);
        Assert.Null(Open("a").Accounts.CurrentUser);
    }

    [Fact]
    public async Task LinkingKeepsTheUidAndACredentialInUseTellsSo()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var uid = a.Accounts.CurrentUser!.Uid;
        Assert.Equal((uid, Noa.Email()), ((await a.Accounts.LinkAsync(Noa)).Uid, a.Accounts.CurrentUser.Email));
        var used = await Assert.ThrowsAsync<CredentialInUseException>(() => b.Accounts.LinkAsync(Noa));
        Assert.Equal(10, (int)used.Code);
        Assert.Equal(uid, (await b.Accounts.SignInAsync(used.Credential)).Uid);
        Assert.Equal("Credential", Noa.ToString());
    }

    [Fact]
    public async Task WrongPasswordsAndUnknownAddressesAreRefused()
    {
        var accounts = Open("a").Accounts;
        await accounts.CreateUserAsync(Noa);
        Assert.Equal(CloudError.WrongPassword, await CodeOf(accounts.SignInAsync(new("NOA@example.org", "guess"))));
        Assert.Equal(CloudError.NotFound, await CodeOf(accounts.SignInAsync(new("mira@example.org", "guess"))));
        Assert.Equal(CloudError.EmailInUse, await CodeOf(accounts.CreateUserAsync(new("Noa@example.org", "another one"))));
        Assert.Equal(CloudError.InvalidEmail, await CodeOf(accounts.CreateUserAsync(new("no address", "another one"))));
        Assert.Equal(CloudError.WeakPassword, await CodeOf(accounts.CreateUserAsync(new("x@example.org", "12345"))));
        Assert.DoesNotContain("six strings", await File.ReadAllTextAsync(Copy(CloudFile)));
    }

    [Fact]
    public async Task ATokenOpensOnlyWhatItsDeviceMayOpen()
    {
        var (a, b) = (Open("a"), Open("b"));
        await a.Accounts.SignInWithCustomTokenAsync(await Token(a, "uid-1", "secret of a"));
        Assert.Equal("uid-1", a.Accounts.CurrentUser!.Uid);
        await a.Accounts.SignOutAsync();

        Assert.Equal(CloudError.PermissionDenied, await CodeOf(Token(b, "uid-1", null)));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(Token(b, "uid-1", "a guess")));
        var token = await Token(a, "uid-1", "secret of a");
        await a.Accounts.SignInWithCustomTokenAsync(token);
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Accounts.SignInWithCustomTokenAsync(token)));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Functions.CallAsync("authentication_getUserIdForDevice")));

        static async Task<string> Token(Cloud cloud, string uid, string? secret) => (string)(await cloud.Functions.CallAsync(
            "authentication_getToken", new Dictionary<string, object?> { ["uid"] = uid, ["secret"] = secret }))["token"];
    }

    [Fact]
    public async Task NodesBelongToTheirUserAndGoWithTheAccount()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var uid = a.Accounts.CurrentUser!.Uid;
        var own = a.Database.Root.Child($"v1/users/{uid}/tirro");
        await own.SetValueAsync("progress");
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Database.Root.Child($"v1/users/{uid}").GetValueAsync()));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Database.Root.Child("v1").GetValueAsync()));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Database.Root.SetValueAsync(null)));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Workflows.Root.Child("flows/a").SetValueAsync(1)));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(b.Database.Root.Child("v2").SetRawJsonValueAsync("""{"users":{"x":1}}""")));
        await a.Workflows.Root.Child("flows/a").PublishAsync(1);
        Assert.Equal(1L, (await b.Workflows.Root.Child("flows/a").GetValueAsync()).Value);
        DatabaseEvent? heard = null;
        b.Database.Root.Child($"v1/users/{uid}").ValueChanged += e => heard = e;
        await Until(() => heard is not null);
        Assert.Equal(CloudError.PermissionDenied, heard!.Value.Error?.Code);

        await a.Accounts.DeleteAsync();
        Assert.Null(a.Accounts.CurrentUser);
        await SignedIn("c");
        Assert.False((await b.Database.Root.Child("v1").GetValueAsync()).Exists);
    }

    [Fact]
    public async Task ANewAddressCountsOnceItsLinkWasOpened()
    {
        var cloud = await SignedIn("a");
        await cloud.Accounts.LinkAsync(Noa);
        await cloud.Accounts.SendChangeOfEmailAsync("new@example.org");
        Assert.Equal(Noa.Email(), cloud.Accounts.CurrentUser!.Email);
        var mail = File.ReadAllText(Directory.GetFiles(Path.Combine(Folder, "a", "outbox")).Single());
        var code = Regex.Match(mail, @"code=(\S+)").Groups[1].Value;
        await cloud.Accounts.ConfirmAsync(code);
        Assert.Equal(("new@example.org", true), (cloud.Accounts.CurrentUser.Email, cloud.Accounts.CurrentUser.IsEmailVerified));
        Assert.Equal(CloudError.PermissionDenied, await CodeOf(cloud.Accounts.ConfirmAsync(code)));
    }

    [Fact]
    public async Task AnAccountThatIsDeletedElsewhereIsSignedOutHere()
    {
        var (a, b) = (Open("a"), Open("b"));
        await a.Accounts.CreateUserAsync(Noa);
        await b.Accounts.SignInAsync(Noa);
        await a.Accounts.DeleteAsync();
        await Until(() => b.Accounts.CurrentUser is null);
    }

    private string Copy(string file)
    {
        var copy = Path.Combine(Folder, "copy");
        File.Copy(file, copy, overwrite: true);
        return copy;
    }
}

internal static class CredentialExtension
{
    public static string Email(this EmailCredential credential) => credential.Email;
}
