/*
 * Tests accounts from signing up to deletion: sessions, credentials, tokens, mails, and what
 * becomes of an account's nodes. Each name given to Open or SignedIn is a device with a folder of
 * its own, and the devices of a test meet in one cloud. Closing a cloud and opening the same name
 * again plays a restart. Changes made by one device reach another one later, so tests wait with
 * Until or SettleAsync before they look. Mails are read as files from a device's outbox, which
 * must hold exactly one when FindInMail is called.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Backend.Tests;

public class AccountTests : DevicesTest
{
    /// <summary>
    /// The tests depend on this text: one searches for the beginning of the password, others spell
    /// the address with other letters, so they have to change together.
    /// </summary>
    private static readonly EmailCredential Noa = new("noa@example.org", "six strings? no, four");

    [Fact]
    public async Task StaysSignedInAfterARestart()
    {
        var cloud = await SignedIn("a");
        var uid = cloud.Accounts.CurrentUser!.Uid;
        Close(cloud);
        cloud = Open("a");
        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        // The sign-out has to be saved as well, or the next start would bring the user back.
        await cloud.Accounts.SignOutAsync();
        Close(cloud);
        Assert.Null(Open("a").Accounts.CurrentUser);
    }

    [Fact]
    public async Task LinkingKeepsTheUidAndRejectsACredentialInUse()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var uid = a.Accounts.CurrentUser!.Uid;
        // The tuple is evaluated from left to right, so the address is read after the link is
        // made. The uid must be the one of the anonymous account.
        Assert.Equal((uid, Noa.Email()), ((await a.Accounts.LinkAsync(Noa)).Uid, a.Accounts.CurrentUser.Email));
        var used = await Assert.ThrowsAsync<CredentialInUseException>(() => b.Accounts.LinkAsync(Noa));
        Assert.Equal(10, (int)used.Code);
        // The exception carries the credential that was refused, and signing in with it leads b to
        // the account of a.
        Assert.Equal(uid, (await b.Accounts.SignInAsync(used.Credential)).Uid);
        // The text of a credential must show neither address nor password, wherever it is printed.
        Assert.Equal("Credential", Noa.ToString());
    }

    [Fact]
    public async Task RejectsInvalidCredentials()
    {
        var accounts = Open("a").Accounts;
        await accounts.CreateUserAsync(Noa);
        // WrongPassword instead of NotFound shows that the address was found although its case
        // differs.
        await Fails(CloudError.WrongPassword, accounts.SignInAsync(new("NOA@example.org", "guess")));
        await Fails(CloudError.NotFound, accounts.SignInAsync(new("mira@example.org", "guess")));
        await Fails(CloudError.EmailInUse, accounts.CreateUserAsync(new("Noa@example.org", "another one")));
        await Fails(CloudError.InvalidEmail, accounts.CreateUserAsync(new("no address", "another one")));
        // Five characters are too few.
        await Fails(CloudError.WeakPassword, accounts.CreateUserAsync(new("x@example.org", "12345")));
        Assert.Empty(FindTraces("six strings"));
    }

    /// <summary>Nobody can take an address by signing up with one that looks the same.</summary>
    [Theory]
    [InlineData("no\u200Ba@example.org")]
    [InlineData("ｎｏａ@example.org")]
    [InlineData("\u212Aim@example.org")]
    [InlineData("noa\0@example.org")]
    [InlineData("noa\uD800@example.org")]
    public async Task RejectsAddressesWithInvisibleOrOtherwiseWrittenLetters(string address)
    {
        var accounts = Open("a").Accounts;
        // The samples hold a zero-width space, full-width letters, the Kelvin sign, which becomes
        // a plain k in lower case, a null character and half of a surrogate pair.
        await Fails(CloudError.InvalidEmail, accounts.CreateUserAsync(new(address, "another one")));
        Assert.Empty(await accounts.ProvidersOfAsync(address));
        // The plain address must still be free after the refused attempt.
        await accounts.CreateUserAsync(Noa);
    }

    [Fact]
    public async Task ANameAndARecordMayHaveAnyCharacters()
    {
        var cloud = await SignedIn("a");
        // A null character and an unpaired surrogate can't be kept by every encoding, so the
        // checks only compare the beginning of what comes back.
        const string text = "No\0a \uD800!";
        await cloud.Accounts.SetNameAsync(text);
        Assert.StartsWith("No", cloud.Accounts.CurrentUser!.DisplayName);
        cloud.Recorder.LogEvent(text, [new(text, text)]);
        Assert.StartsWith("No", Assert.Single(await cloud.Recorder.ReadAsync(10)).Name);
        await cloud.Messaging.SendAsync(text, new(text, text, new Dictionary<string, string> { [text] = text }));
        // An impossible address is answered with false, not with an exception.
        Assert.False(await cloud.Accounts.IsKnownAsync(text));
    }

    [Fact]
    public async Task ATokenSignsInOnlyOnItsDevice()
    {
        var (a, b) = (Open("a"), Open("b"));
        // The first device to ask for a free uid gets it, and its secret is needed to claim it
        // later.
        await a.Accounts.SignInWithCustomTokenAsync(await GetToken(a, "uid-1", "secret of a"));
        Assert.Equal("uid-1", a.Accounts.CurrentUser!.Uid);
        await a.Accounts.SignOutAsync();

        await Fails(CloudError.PermissionDenied, GetToken(b, "uid-1", null));
        await Fails(CloudError.PermissionDenied, GetToken(b, "uid-1", "a guess"));
        await a.Accounts.CreateUserAsync(Noa);
        await b.Accounts.SignInAsync(Noa);
        // This is the uid of Noa's account, which a has created and b has only signed in to.
        var guest = b.Accounts.CurrentUser!.Uid;
        // Being signed in entitles b to a token for this uid. After the sign-out, neither the
        // token it kept nor a new request with the same secret may lead back.
        var kept = await GetToken(b, guest, "secret of b");
        await b.Accounts.SignOutAsync();
        await Fails(CloudError.PermissionDenied, b.Accounts.SignInWithCustomTokenAsync(kept));
        await Fails(CloudError.PermissionDenied, GetToken(b, guest, "secret of b"));
        // By now, a has signed out of this uid and uses Noa's account, so it has to show the
        // secret.
        var token = await GetToken(a, "uid-1", "secret of a");
        await a.Accounts.SignInWithCustomTokenAsync(token);
        await Fails(CloudError.PermissionDenied, b.Accounts.SignInWithCustomTokenAsync(token));
    }

    [Fact]
    public async Task ADeviceRecoversItsAccountAfterLosingTheSession()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var uid = a.Accounts.CurrentUser!.Uid;
        // Only the session file is lost; the cloud still knows which account the device had.
        a = WithoutSession(a);
        var device = await a.Messaging.GetTokenAsync();
        // The identifier of a device is no proof: b knows it, but may not ask for the user behind
        // it.
        await Fails(CloudError.PermissionDenied, UserOn(b, device));
        await Fails(CloudError.PermissionDenied, GetToken(b, uid, null));
        Assert.Equal(uid, await UserOn(a, device));
        // No secret is needed here, because the cloud still connects this device with the account.
        await a.Accounts.SignInWithCustomTokenAsync(await GetToken(a, uid, null));
        Assert.Equal(uid, a.Accounts.CurrentUser!.Uid);

        // A deliberate sign-out ends that connection, so that the same two requests, which have
        // just succeeded, now give no user and no token.
        await a.Accounts.SignOutAsync();
        Assert.Null(await UserOn(a, device));
        await Fails(CloudError.PermissionDenied, GetToken(a, uid, null));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task SigningOutAfterALostSessionRemovesTheAccount(bool isSomebodyElse)
    {
        var a = await SignedIn("a");
        var uid = a.Accounts.CurrentUser!.Uid;
        a = WithoutSession(a);
        // With true, a new anonymous account takes the place of the lost one before the sign-out.
        // With false, the device signs out without a current user. Both must make the cloud forget
        // the first account.
        if (isSomebodyElse)
            await a.Accounts.SignInAnonymouslyAsync();
        await a.Accounts.SignOutAsync();
        Assert.Null(await UserOn(a, await a.Messaging.GetTokenAsync()));
        await Fails(CloudError.PermissionDenied, GetToken(a, uid, null));
    }

    [Fact]
    public async Task NodesBelongToTheirUserAndAreDeletedWithTheAccount()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var uid = a.Accounts.CurrentUser!.Uid;
        var own = a.Database.Root.Child($"v1/users/{uid}/tirro");
        await own.SetValueAsync("progress");
        await Fails(CloudError.PermissionDenied, b.Database.Root.Child($"v1/users/{uid}").GetValueAsync());
        // Reading an ancestor would reveal the user's node as well, and setting the root to null
        // would delete it.
        await Fails(CloudError.PermissionDenied, b.Database.Root.Child("v1").GetValueAsync());
        await Fails(CloudError.PermissionDenied, b.Database.Root.SetValueAsync(null));
        await Fails(CloudError.PermissionDenied, b.Workflows.Root.Child("flows/a").SetValueAsync(1));
        // The name users is in the value here, not in the path, so the check has to look into what
        // is written: it would create v2/users/x.
        var wrapped = b.Database.Root.Child("v2").SetRawJsonValueAsync("""{"users":{"x":1}}""");
        await Fails(CloudError.PermissionDenied, wrapped);
        await a.Workflows.Root.Child("flows/a").PublishAsync(1);
        Assert.Equal(1L, (await b.Workflows.Root.Child("flows/a").GetValueAsync()).Value);
        DatabaseEvent? heard = null;
        // A listener without access gets no exception, but one event that carries the error.
        b.Database.Root.Child($"v1/users/{uid}").ValueChanged += e => heard = e;
        await Until(() => heard is not null);
        Assert.Equal(CloudError.PermissionDenied, heard!.Value.Error?.Code);

        await a.Accounts.DeleteAsync();
        Assert.Null(a.Accounts.CurrentUser);
        await SignedIn("c");
        // This read was refused while the user's node was there. Now it succeeds and finds
        // nothing, since an ancestor without descendants is gone too.
        Assert.False((await b.Database.Root.Child("v1").GetValueAsync()).Exists);
    }

    [Fact]
    public async Task DeletingAnAccountFindsItsNodesEverywhere()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        var (uid, other) = (a.Accounts.CurrentUser!.Uid, b.Accounts.CurrentUser!.Uid);
        // Some of these names are sorted between the descendants of others.
        foreach (var place in new[]
        {
            "v1/users/{0}/deep/er", "v1-x/users/{0}", "v1 x/list/0/attributes/{0}/level", "v1 x-y/signal/{0}/a",
            $"v2/user_ids/{NodeNames.PublicId(uid)}",
        })
        {
            // In ordinal order, a space and a hyphen come before the slash: v1, v1 x, v1-x,
            // v1/users. A search that takes the descendants of v1 to follow it directly would miss
            // nodes.
            await a.Database.Root.Child(string.Format(CultureInfo.InvariantCulture, place, uid)).SetValueAsync(1);
        }

        foreach (var place in new[] { "v1-", "v1 x/list-", "v2/user", $"v3/users/{other}/users/{uid}/song" })
            await b.Database.Root.Child(place).SetValueAsync(2);
        // The nodes written by b only resemble those of a, or hold the uid of a below users and
        // the uid of b. The first name decides, so they belong to b and have to stay.
        await a.Accounts.DeleteAsync();
        foreach (var place in new[] { "v1", "v1-x", "v1 x/list", "v1 x-y" })
            Assert.False((await Read(place)).Exists);
        foreach (var place in new[] { "v1-", "v1 x/list-", "v2/user", $"v3/users/{other}/users/{uid}/song" })
            Assert.Equal(2L, (await Read(place)).Value);
        // Only user is left, as user_ids disappeared with its last entry.
        Assert.Single((await Read("v2")).Children);

        Task<DataSnapshot> Read(string place) => b.Database.Root.Child(place).GetValueAsync();
    }

    [Fact]
    public async Task AChosenUidGivesNoAccessToOthers()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        // The end of this path, signal/song, looks like a node of a user called song, but the uid
        // after users comes first.
        var theirs = a.Database.Root.Child($"v1/users/{a.Accounts.CurrentUser!.Uid}/signal/song");
        await theirs.SetValueAsync("progress");
        foreach (var (uid, isFree) in new[] { ("song", true), ("users", false), ("a/b", false), ("..", false) })
        {
            Dictionary<string, object?> call = new() { ["uid"] = uid };
            // The call is started once and awaited in one of the two branches below.
            var asked = b.Functions.CallAsync("authentication_getToken", call);
            if (!isFree)
            {
                await Fails(CloudError.InvalidArgument, asked);
                continue;
            }

            await b.Accounts.SignInWithCustomTokenAsync((string)(await asked)["token"]);
            // Erasing the user song must not touch the node of a, although its path contains that
            // name. The uids refused above are a name that paths use themselves, one with a
            // separator and one with dots.
            await b.Accounts.DeleteAsync();
        }

        Assert.Equal("progress", (await theirs.GetValueAsync()).Value);
    }

    [Fact]
    public async Task ValuesThatCannotBeSavedApplyUntilTheRestart()
    {
        var cloud = Open("a");
        // A directory in the place of each file makes saving fail on all platforms. It has to be
        // there before the first save, as it can't be created over a file.
        foreach (var file in new[] { "session", "configuration.json" })
            Directory.CreateDirectory(Path.Combine(Folder, "a", file));
        await cloud.Configuration.PublishAsync("key", "value");
        await cloud.Configuration.FetchAsync(TimeSpan.Zero);
        await cloud.Configuration.ActivateAsync();
        Assert.Equal("value", cloud.Configuration.GetText("key"));
        var user = await cloud.Accounts.SignInAnonymouslyAsync();
        await cloud.SettleAsync();
        // The user must outlast the failed save, both right after signing in and once the work
        // behind it is done.
        Assert.Equal(user.Uid, cloud.Accounts.CurrentUser?.Uid);
    }

    [Fact]
    public async Task ListenersStopWhenTheirAccessIsLost()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        List<DatabaseEvent> all = [], own = [];
        // In a new cloud, the node is empty.
        b.Database.Root.ValueChanged += all.Add;
        var mine = b.Database.Root.Child($"v1/users/{b.Accounts.CurrentUser!.Uid}");
        mine.ValueChanged += own.Add;
        // Both listeners need their first event, without an error, before anything changes;
        // otherwise the events counted below could be others.
        await Until(() => all.Count == 1 && own.Count == 1);
        // The root now contains a node that b may not read, so the listener there gets an error
        // instead of the new value.
        await a.Database.Root.Child($"v1/users/{a.Accounts.CurrentUser!.Uid}/name").SetValueAsync("secret");
        await Until(() => all.Count == 2);
        // Another account on b loses the access to the node of the former one, which ends the
        // second listener.
        await b.Accounts.SignInAsync(await NewAccount(a));
        await Until(() => own.Count == 2);
        // A listener that still ran would add a third event for this write. The expected list has
        // two for each: the first value, then the error.
        await a.Database.Root.Child("v1/shared").SetValueAsync(1);
        await b.SettleAsync();
        Assert.Equal(
            [null, CloudError.PermissionDenied, null, CloudError.PermissionDenied],
            all.Concat(own).Select(e => e.Error?.Code));
        Assert.DoesNotContain(all, e => e.Snapshot?.Exists == true);

        static async Task<EmailCredential> NewAccount(Cloud cloud)
        {
            await cloud.Accounts.CreateUserAsync(Noa);
            return Noa;
        }
    }

    [Fact]
    public async Task ANewEmailAppliesOnceItIsConfirmed()
    {
        var cloud = await SignedIn("a");
        await cloud.Accounts.LinkAsync(Noa);
        // This code is requested for the old address and tried at the very end, when the account
        // has a new one.
        await cloud.Accounts.SendPasswordResetAsync(Noa.Email());
        var reset = FindInMail("code=");
        // FindInMail expects a single mail, so each one is deleted once its link or code is known.
        File.Delete(Directory.GetFiles(Place.OutboxOf("a")).Single());
        await cloud.Accounts.SendVerificationAsync();
        var former = FindInMail("tirro://");
        File.Delete(Directory.GetFiles(Place.OutboxOf("a")).Single());
        // A stolen session isn't enough.
        await Fails(CloudError.WrongPassword, cloud.Accounts.SendChangeOfEmailAsync("new@example.org"));
        await cloud.Accounts.ReauthenticateAsync(Noa);
        await cloud.Accounts.SendChangeOfEmailAsync("new@example.org");
        // Asking for the change isn't enough: the old address stays until the link in the mail is
        // opened.
        Assert.Equal(Noa.Email(), cloud.Accounts.CurrentUser!.Email);
        var current = FindInMail("tirro://");
        using var client = cloud.Web.CreateClient();
        // The new link is opened twice, then the one to the old address.
        foreach (var link in new[] { current, current, former })
        {
            var answer = await client.PostAsync(
                "https://links.tirro.example/resolve", new StringContent($$"""{"link":"{{link}}"}"""));
            Assert.Contains("account/details", await answer.Content.ReadAsStringAsync());
            await cloud.SettleAsync();
            var user = cloud.Accounts.CurrentUser;
            // Opening the new link again changes nothing, and the older link must neither bring
            // back the former address nor undo the verification.
            Assert.Equal(("new@example.org", true), (user.Email, user.IsEmailVerified));
        }

        // Somebody else may read the old mailbox.
        await Fails(CloudError.PermissionDenied, cloud.Accounts.ResetPasswordAsync(reset, "another one"));
    }

    [Fact]
    public async Task AResetMailReachesOnlyItsOwnerAndSignsOthersOut()
    {
        var (own, guest, stranger) = (Open("a"), Open("b"), await SignedIn("c"));
        await own.Accounts.CreateUserAsync(Noa);
        await guest.Accounts.SignInAsync(Noa);
        await guest.Accounts.SignOutAsync();
        await own.Accounts.SignOutAsync();
        // The request comes from b, but the mail has to arrive at a, where the account was
        // created. Otherwise anybody who knows an address could read the code.
        await guest.Accounts.SendPasswordResetAsync(Noa.Email());
        Assert.False(Directory.Exists(Path.Combine(Folder, "b", "outbox")));
        var code = FindInMail("code=");
        // Nor can other users of the computer read it, or lock the cloud's file.
        foreach (var path in Directory.GetFiles(Folder, "cloud.db*").Append(Place.OutboxOf("a")))
        {
            // Windows has no such file modes, and asking for them there throws an exception.
            if (!OperatingSystem.IsWindows())
                Assert.False(File.GetUnixFileMode(path).HasFlag(UnixFileMode.OtherRead), path);
        }

        // This gives b a session again, which the new password has to end.
        await guest.Accounts.SignInAsync(Noa);
        await own.Accounts.ResetPasswordAsync(code, "another one");
        await Until(() => guest.Accounts.CurrentUser is null);
        Close(guest);
        // The lost session must not return from the file of b after a restart either.
        Assert.Null(Open("b").Accounts.CurrentUser);
        await Fails(CloudError.WrongPassword, own.Accounts.SignInAsync(Noa));
        await own.Accounts.SignInAsync(new(Noa.Email(), "another one"));
        // A code works only once.
        await Fails(CloudError.PermissionDenied, own.Accounts.ResetPasswordAsync(code, "a third one"));
        Assert.False(Directory.Exists(Path.Combine(Folder, "c", "outbox")));
        await Fails(CloudError.NotFound, stranger.Accounts.SendPasswordResetAsync("nobody@example.org"));
    }

    [Fact]
    public async Task ChangingThePasswordNeedsTheOldOneAndSignsOthersOut()
    {
        var (own, guest) = (Open("a"), Open("b"));
        await own.Accounts.CreateUserAsync(Noa);
        await guest.Accounts.SignInAsync(Noa);
        EmailCredential guess = new(Noa.Email(), "a guess");
        // The current session doesn't replace the old password.
        await Fails(CloudError.WrongPassword, own.Accounts.ChangePasswordAsync(guess, "another one"));
        EmailCredential other = new("ben@example.org", "something");
        await Open("c").Accounts.CreateUserAsync(other);
        // This credential is valid, but for the account of c, so it says nothing about the one
        // that is signed in here.
        await Fails(CloudError.WrongPassword, own.Accounts.ChangePasswordAsync(other, "another one"));
        await Fails(CloudError.WeakPassword, own.Accounts.ChangePasswordAsync(Noa, "short"));
        // The accented letter is one character here and two in the last sign-in below. Both have
        // to count as the same password, so the spelling must be unified before it is compared.
        await own.Accounts.ChangePasswordAsync(Noa, "caf\u00E9 noir");
        await Until(() => guest.Accounts.CurrentUser is null);
        Close(own);
        // The device that changed the password stays signed in, even after a restart.
        Assert.Equal(Noa.Email(), Open("a").Accounts.CurrentUser?.Email);
        await Fails(CloudError.WrongPassword, guest.Accounts.SignInAsync(Noa));
        // This keyboard writes the accent as a separate character.
        await guest.Accounts.SignInAsync(new(Noa.Email(), "cafe\u0301 noir"));
    }

    [Fact]
    public async Task ASecondCloudInTheSameFolderKeepsTheSession()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        // Both clouds use the folder of a, and with it the same session file.
        var other = Open("a");
        await cloud.Accounts.ChangePasswordAsync(Noa, "another one");
        await Until(() => other.Accounts.CurrentUser is null);
        // The cloud that lost its session is closed first; neither this nor the loss itself may
        // remove the session that the other one keeps in the shared folder.
        Close(other);
        Close(cloud);
        Assert.Equal(Noa.Email(), Open("a").Accounts.CurrentUser?.Email);
    }

    [Fact]
    public async Task EachWrongPasswordIncreasesTheDelay()
    {
        // This clock only moves when the test sets it, so the limits can be checked to the second.
        SteppedTime time = new();
        var accounts = Open("a", time).Accounts;
        await accounts.CreateUserAsync(Noa);
        EmailCredential guess = new(Noa.Email(), "a guess");
        // Five wrong passwords are answered without a delay between them.
        for (var i = 0; i < 5; i++)
            await Fails(CloudError.WrongPassword, accounts.SignInAsync(guess));
        foreach (var pause in new[] { 30, 60 })
        {
            // One second before the end, at 29 and then 59 seconds, even the right password is
            // refused. This early attempt must not prolong the delay: a second later, a guess is
            // checked again, and its failure starts the next, longer one.
            time.Now += TimeSpan.FromSeconds(pause - 1);
            await Fails(CloudError.TooManyTries, accounts.SignInAsync(Noa));
            time.Now += TimeSpan.FromSeconds(1);
            await Fails(CloudError.WrongPassword, accounts.SignInAsync(guess));
        }

        // After twice the last pause, the right password is accepted.
        time.Now += TimeSpan.FromSeconds(120);
        await accounts.SignInAsync(Noa);
        await Fails(CloudError.WrongPassword, accounts.SignInAsync(guess));
    }

    [Fact]
    public async Task SendsACertificateByMail()
    {
        // Replaces the printed certificate by a short text that shows which template and name
        // arrived.
        var cloud = Open(Options("a") with
        {
            PrintCertificate = c => Encoding.UTF8.GetBytes($"{c.Template} for {c.Name}"),
        });
        Dictionary<string, object?> call = new()
        {
            ["templateName"] = "chords", ["userName"] = "Łucja", ["userEmail"] = "x",
        };
        await Fails(CloudError.InvalidEmail, cloud.Functions.CallAsync("pdf_export", call));
        call["userEmail"] = Noa.Email();
        Assert.Equal(true, (await cloud.Functions.CallAsync("pdf_export", call))["success"]);
        // The attachment follows an empty line as Base64, where "cho" becomes Y2hv. The lookahead
        // finds that place without consuming it, so the whole word is returned. The text has 17
        // bytes, as Ł takes two, which makes 24 characters and fits on one line.
        Assert.Equal(
            Convert.ToBase64String(Encoding.UTF8.GetBytes("chords for Łucja")),
            FindInMail("\r\n\r\n(?=Y2hv)", Path.Combine(Folder, "a", "outbox")));
    }

    [Fact]
    public async Task DeletesMailsWithExpiredLinksButKeepsDiplomas()
    {
        var options = Options("a") with { PrintCertificate = static _ => [1] };
        var cloud = Open(options);
        await cloud.Accounts.CreateUserAsync(Noa);
        await cloud.Accounts.SendVerificationAsync();
        await cloud.Functions.CallAsync("pdf_export", new Dictionary<string, object?> { ["userEmail"] = Noa.Email() });
        var outbox = Path.Combine(Folder, "a", "outbox");
        var diploma = Directory.GetFiles(outbox).Single(static mail => File.ReadAllText(mail).Contains("diploma"));
        // The age of a mail is taken from its file, so setting the time back two days makes the
        // link in it expire.
        foreach (var mail in Directory.GetFiles(outbox))
            File.SetLastWriteTimeUtc(mail, DateTime.UtcNow.AddDays(-2));
        Close(cloud);
        // Old mails are deleted after a start, as part of the work that SettleAsync waits for.
        await Open(options).SettleAsync();
        Assert.Equal([diploma], Directory.GetFiles(outbox));
    }

    [Fact]
    public async Task SignsOutAnAccountDeletedOnAnotherDevice()
    {
        QueuedContext frame = new();
        // Only a is opened through the frame, so its events are counted after frame.Run().
        var (a, b) = (frame.Invoke(() => Open("a")), Open("b"));
        var changes = 0;
        a.Accounts.StateChanged += () => changes++;
        await a.Accounts.CreateUserAsync(Noa);
        await b.Accounts.SignInAsync(Noa);
        await a.SettleAsync();
        frame.Run();
        // Creating the account is the only change for a; that b signs in to it isn't one.
        Assert.Equal(1, changes);
        await b.Accounts.DeleteAsync();
        await a.SettleAsync();
        frame.Run();
        Assert.Equal((null, 2), (a.Accounts.CurrentUser, changes));
    }

    /// <summary>Returns the word after this text in the only mail.</summary>
    private string FindInMail(string before, string? outbox = null) => Regex.Match(
        File.ReadAllText(Directory.GetFiles(outbox ?? Place.OutboxOf("a")).Single()),
        $@"{before}(\S+)").Groups[1].Value;

    /// <summary>
    /// Restarts the device without its session file and keeps the rest of its folder. The given
    /// cloud is closed, so callers must go on with the returned one.
    /// </summary>
    private Cloud WithoutSession(Cloud a)
    {
        Close(a);
        foreach (var session in Directory.GetFiles(Path.Combine(Folder, "a"), "session", SearchOption.AllDirectories))
            File.Delete(session);
        a = Open("a");
        Assert.Null(a.Accounts.CurrentUser);
        return a;
    }

    /// <summary>
    /// Returns null if the answer names no user.
    /// </summary>
    private static async Task<object?> UserOn(Cloud cloud, string device) => (await cloud.Functions.CallAsync(
        "authentication_getUserIdForDevice", [new("did", device)])).GetValueOrDefault("uid");

    /// <summary>
    /// Asks for a token with which this device can sign in as the uid; a null secret means that the
    /// device offers no proof of its own.
    /// </summary>
    private static async Task<string> GetToken(Cloud cloud, string uid, string? secret)
    {
        Dictionary<string, object?> call = new() { ["uid"] = uid, ["push"] = true, ["secret"] = secret };
        return (string)(await cloud.Functions.CallAsync("authentication_getToken", call))["token"];
    }
}

internal static class CredentialExtension
{
    /// <summary>
    /// A call ignores members that can't be invoked, so Email() finds this method despite the
    /// property of the same name.
    /// </summary>
    public static string Email(this EmailCredential credential) => credential.Email;
}
