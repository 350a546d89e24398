/*
 * Checks what the accounts leave in the database file by opening it a second time beside the
 * running devices. The tests act through the devices and then query the tables directly. Noa's
 * account is created anew in each test.
 */
using System.Security.Cryptography;

namespace Backend.Tests;

/// <summary>The account data that are stored in the file.</summary>
public sealed class StoredAccountTests : DevicesTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    [Fact]
    public async Task LoggingInRenewsAWeakPasswordHash()
    {
        var accounts = Open("a").Accounts;
        await accounts.CreateUserAsync(Noa);
        using Backend.SqliteStore file = new(CloudFile);
        // A stored password consists of the rounds, the salt and the hash, here 10 and 010203.
        // Signing in must replace it with one of 1000 rounds, but a wrong password must fail
        // first.
        byte[] salt = [1, 2, 3];
        var hash = Rfc2898DeriveBytes.Pbkdf2(Noa.Password, salt, 10, HashAlgorithmName.SHA256, 32);
        file.Execute("UPDATE accounts SET password = $1", $"10:010203:{Convert.ToHexString(hash)}");
        await Fails(CloudError.WrongPassword, accounts.SignInAsync(new("noa@example.org", "a guess")));
        await accounts.SignInAsync(Noa);
        Assert.StartsWith("1000:", file.QueryText("SELECT password FROM accounts")!);
    }

    [Fact]
    public async Task DeletesAllDataOfAnUnreachableAccount()
    {
        var (a, b) = (await SignedIn("a"), Open("b"));
        await b.Accounts.CreateUserAsync(Noa);
        EmailCredential ben = new("ben@example.org", "something");
        await b.Accounts.CreateUserAsync(ben);
        var unnamed = await Use(a);
        // Leaves the anonymous account, which nobody can sign in to again.
        await a.Accounts.SignInAsync(Noa);
        var named = await Use(a);
        // An account with a password stays, also if its learner doesn't log out.
        await a.Accounts.SignInAsync(ben);
        using Backend.SqliteStore file = new(CloudFile);
        Assert.Equal((0, true), (Left(unnamed), Left(named) > 0));
        await a.Accounts.SignInAsync(Noa);
        await a.Accounts.DeleteAsync();
        Assert.Equal(0, Left(named));

        // Counts what still mentions the user. Values are searched too, because a queue entry has
        // only four characters of the uid in its path.
        long Left(string uid) => file.QueryNumber("""
            SELECT (SELECT COUNT(*) FROM maps WHERE instr(path || value, $1) > 0) +
                (SELECT COUNT(*) FROM accounts WHERE uid = $1) + (SELECT COUNT(*) FROM tries WHERE instr(key, $1) > 0)
            """, uid);

        static async Task<string> Use(Cloud cloud)
        {
            var uid = cloud.Accounts.CurrentUser!.Uid;
            await cloud.Database.Root.Child($"v1/users/{uid}/stars").SetValueAsync(1);
            await cloud.Database.Root.Child($"queue-v1/{uid[..4]}").SetValueAsync(
                new Dictionary<string, object?> { ["uid"] = uid, ["date"] = "2999-01-01" });
            return uid;
        }
    }
}
