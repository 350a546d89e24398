/*
 * Damages, truncates, deletes or outdates the database file that the devices share, and checks
 * what a newly opened cloud restores. The usual path is Practise, which writes numbered entries
 * for a user and closes the cloud, then the damage, then Open, which repairs, and CheckPractised,
 * which compares the entries. Tests with a backup share a SteppedTime between their clouds and
 * move it on by hand, because the backup waits for that clock. A file must be closed before it is
 * damaged, so these tests call Close or let Practise do it.
 */
using System.Text;

namespace Backend.Tests;

public sealed class DamageTests : DevicesTest
{
    private const int PageSize = 4096;

    /// <summary>
    /// The session file of the device that practised last, kept so that a test can put it back
    /// after another sign-in has replaced it.
    /// </summary>
    private string _session = "";

    /// <summary>Otherwise it would open as an empty account, without a word.</summary>
    [Fact]
    public async Task AFileOfAnEarlierVersionIsSetAside()
    {
        using (var cloud = Open("a"))
            await cloud.Accounts.SignInAnonymouslyAsync();
        using (var file = File.Open(CloudFile, FileMode.Open))
        {
            // The number of the format, as the first version wrote it.
            file.Position = 68;
            file.Write([0x54, 0x69, 0, 1]);
        }

        using (var cloud = Open("a"))
        {
            Assert.True(File.Exists(cloud.SetAsideFile));
            Assert.Equal("cloud.db.outdated-1", Path.GetFileName(cloud.SetAsideFile));
            Assert.Null(cloud.Accounts.CurrentUser);
        }

        // The replacement has the current format, so a second start sets nothing aside.
        Assert.Null(Open("a").SetAsideFile);
    }

    [Fact]
    public async Task SimultaneousStartsRepairADamagedFileOnce()
    {
        for (var round = 0; round < 5; round++)
        {
            // The pattern also covers the logs and the files set aside in the round before, which
            // would otherwise be counted or restored in this one.
            foreach (var file in Directory.GetFiles(Folder, "cloud.db*"))
                File.Delete(file);
            var noise = new byte[20 * PageSize];
            Random.Shared.NextBytes(noise);
            await File.WriteAllBytesAsync(CloudFile, noise);

            using Barrier start = new(3);
            var devices = await Task.WhenAll(Enumerable.Range(0, 3).Select(i => Task.Factory.StartNew(
                () =>
                {
                    start.SignalAndWait();
                    // The name contains the round, as in 2-0, so no device finds a session from an
                    // earlier round.
                    return new Cloud(Options($"{round}-{i}"));
                },
                TaskCreationOptions.LongRunning)));
            foreach (var device in devices)
                await device.Accounts.SignInAnonymouslyAsync();
            // Each device writes one child and must then see three. A device that had repaired the
            // file for itself and worked on another copy would see fewer.
            await Task.WhenAll(devices.Select((d, i) => d.Database.Root.Child($"shared/{i}").SetValueAsync(i)));
            foreach (var device in devices)
                Assert.Equal(3, (await device.Database.Root.Child("shared").GetValueAsync()).Children.Count());
            // Only the device that did the repair reports a damaged file; Single fails if two did
            // or none. The noise must have been moved aside unchanged.
            var aside = devices.Select(d => d.DamagedFile).OfType<string>().Single();
            Assert.Equal(noise, await File.ReadAllBytesAsync(aside));
            foreach (var device in devices)
                device.Dispose();
        }
    }

    [Theory]
    [InlineData("commits")]
    [InlineData("maps")]
    [InlineData("accounts")]
    public async Task ADamagedPageLosesNoData(string table)
    {
        var uid = await Practise(Open("a"), 0, 300);
        Damage(CloudFile, table);
        var cloud = Open("a");
        Assert.True(File.Exists(cloud.DamagedFile));
        // With damaged accounts the test signs in again by a token for the same uid. This succeeds
        // only if that account still exists or was restored.
        if (table == "accounts")
        {
            await cloud.Accounts.SignInWithCustomTokenAsync((string)(await cloud.Functions.CallAsync(
                "authentication_getToken", new Dictionary<string, object?> { ["uid"] = uid }))["token"]);
        }

        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        await CheckPractised(cloud, 300);
        // The restored account can still receive mails.
        await cloud.Accounts.LinkAsync(new("noa@example.org", "four strings"));
        await cloud.Accounts.SendPasswordResetAsync("noa@example.org");
        Close(cloud);
        // The repaired file is sound, so the next start must not repair it again.
        Assert.Null(Open("a").DamagedFile);
        // Other versions must recognise the backup, too.
        using Backend.SqliteStore backup = new(CloudFile + ".copy");
        Assert.NotEqual(0, backup.QueryNumber("PRAGMA application_id"));
    }

    [Theory]
    [InlineData("CREATE TABLE maps", "CREATE TABLE mops")]
    [InlineData("maps (path TEXT", "maps (pith TEXT")]
    [InlineData("value TEXT NOT NULL", "value TEXT NOT NULM")]
    [InlineData("email_key TEXT UNIQUE", "email_kez TEXT UNIQUE")]
    [InlineData("uid TEXT NOT NULL, folder", "uie TEXT NOT NULL, folder")]
    [InlineData("seed TEXT) WITHOUT", "seee TEXT) WITHOUT")]
    [InlineData("last INTEGER", "lasu INTEGER")]
    [InlineData("INDEX codes_by_end", "INDEX codes_by_ene")]
    public async Task ADamagedSchemaLosesNoData(string former, string changed)
    {
        var uid = await Practise(Open("a"), 0, 1200);
        // Latin-1 maps each byte to one character and back, so binary pages survive the round trip
        // through a string.
        var bytes = Encoding.Latin1.GetString(await File.ReadAllBytesAsync(CloudFile));
        // Guards the test itself: if the schema no longer had this text, Replace would change
        // nothing and the file would stay intact.
        Assert.Contains(former, bytes);
        // Each replacement is as long as the text it replaces. Offsets and page sizes stay valid,
        // and only the schema's meaning is damaged.
        await File.WriteAllBytesAsync(CloudFile, Encoding.Latin1.GetBytes(bytes.Replace(former, changed)));
        var cloud = Open("a");
        Assert.True(File.Exists(cloud.DamagedFile));
        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        await CheckPractised(cloud, 1200);
        Close(cloud);
        Assert.Null(Open("a").DamagedFile);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ATruncatedFileOpensWithTheRemainingData(bool hasLog)
    {
        await Practise(Open("a"), 0, 300);
        var log = Path.Combine(Folder, "log");
        using (Backend.SqliteStore file = new(CloudFile))
        {
            file.Execute("UPDATE accounts SET name = 'Noa'");
            // The log is copied while the store is open, because SQLite empties and removes it
            // when the last connection closes.
            File.Copy(CloudFile + "-wal", log);
        }

        var whole = await File.ReadAllBytesAsync(CloudFile);
        List<int> found = [];
        for (var tenths = 1; tenths < 10; tenths++)
        {
            // Removes backups and repaired files of the previous length, so that each pass has
            // only the shortened file and, if asked for, the log.
            foreach (var file in Directory.GetFiles(Folder, "cloud.db*"))
                File.Delete(file);
            // Keeps 10 to 90 percent of the file. The cut can fall within a page, because the
            // length is not rounded to PageSize.
            await File.WriteAllBytesAsync(CloudFile, whole[..(whole.Length * tenths / 10)]);
            if (hasLog)
            {
                File.Copy(log, CloudFile + "-wal");
                // An earlier repair was interrupted while it moved the files aside.
                await File.WriteAllTextAsync(CloudFile + ".damaged-1-shm", "");
            }

            var cloud = await SignedIn("a");
            var mine = cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}");
            // A short piece may hold nothing of the user, so the count is only noted here. The
            // test requires an opened, usable cloud for each length.
            found.Add((await mine.GetValueAsync()).Children.Count());
            Close(cloud);
            // The session of a new account would hide the restored one.
            if (found[^1] == 0)
                await File.WriteAllTextAsync(Path.Combine(Folder, "a", "session"), _session);
        }

        // Only the longest piece, nine tenths of the file, must still give back at least 50 of the
        // 300 entries.
        Assert.InRange(found[^1], 50, 300);
    }

    /// <summary>A damaged page can still be readable. If it belongs to another table, its rows have no path.</summary>
    [Theory]
    [InlineData("value = 'garbled'")]
    [InlineData("path = NULL")]
    public async Task RestoresGarbledRowsFromTheLog(string damage)
    {
        await Practise(Open("a"), 0, 300);
        using (Backend.SqliteStore file = new(CloudFile))
            file.Execute("UPDATE maps SET " + damage);
        // SQLite can read the garbled rows without an error. Damage to another table is what makes
        // the cloud start a repair.
        Damage(CloudFile, "mailboxes");
        var cloud = Open("a");
        Assert.NotNull(cloud.DamagedFile);
        await CheckPractised(cloud, 300);
    }

    /// <summary>The log is damaged as well, so the latest changes of the invalid rows are lost, but no
    /// others.</summary>
    [Fact]
    public async Task TheBackupReplacesOnlyInvalidRows()
    {
        SteppedTime time = new();
        var cloud = Open("a", time);
        var songs = cloud.Database.Root.Child("v1/songs");
        await Practise(cloud, 0, 10, close: false);
        await songs.Child("old/name").SetValueAsync("Old");
        // From here the backup holds the song old but not new, while the file will hold new but
        // not old.
        await WaitForBackup(time);
        await songs.Child("old").RemoveValueAsync();
        await songs.Child("new/name").SetValueAsync("New");
        Close(cloud);
        using (Backend.SqliteStore file = new(CloudFile))
        {
            // Only the user's rows become invalid. The songs stay valid, so the backup must not
            // bring back old or drop new.
            file.Execute("UPDATE maps SET value = 'garbled' WHERE path LIKE '%/users/%'");
            file.Execute("UPDATE commits SET writes = 'garbled'");
        }

        Damage(CloudFile, "mailboxes");
        cloud = Open("a", time);
        await CheckPractised(cloud, 10);
        var found = await cloud.Database.Root.Child("v1/songs").GetValueAsync();
        Assert.Equal(["new"], found.Children.Select(static song => song.Key));
    }

    [Fact]
    public async Task RestoresDamagedDataFromTheBackupAndTheLog()
    {
        SteppedTime time = new();
        var cloud = Open("a", time);
        await Practise(cloud, 0, 1200, close: false);
        await WaitForBackup(time);
        // The backup still contains entry 7. Restoring it alone would revive 7 and miss 1200 to
        // 1209, so the later changes must be applied on top.
        await cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}/7").RemoveValueAsync();
        await Practise(cloud, 1200, 1210);
        Damage(CloudFile, "maps");
        cloud = Open("a", time);
        Assert.NotNull(cloud.DamagedFile);
        await CheckPractised(cloud, 1210, without: 7);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task RestoresAMissingFileFromTheBackup(bool isEmpty)
    {
        SteppedTime time = new();
        var cloud = Open("a", time);
        var uid = await Practise(cloud, 0, 10, close: false);
        await WaitForBackup(time);
        Close(cloud);
        File.Delete(CloudFile);
        // SQLite opens a file of zero bytes as a new database without complaint, so it has to be
        // treated like a missing one.
        if (isEmpty)
            await File.WriteAllTextAsync(CloudFile, "");
        cloud = Open("a", time);
        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        await CheckPractised(cloud, 10);
    }

    [Fact]
    public async Task ReplacesTheBackupAfterAnAccountIsDeleted()
    {
        SteppedTime time = new();
        await Practise(Open("a", time), 0, 10);
        // Ben runs alone, because another cloud might make a backup as well.
        var ben = Open("b", time);
        var uid = await Practise(ben, 0, 10, close: false);
        await WaitForBackup(time);
        Assert.True(IsInBackup(uid));
        await ben.Accounts.DeleteAsync();
        // The clock has not moved since the deletion, so the backup still has the account. The
        // next steps depend on this state.
        Assert.True(IsInBackup(uid));

        // The file is lost before a backup is made.
        File.Copy(CloudFile + ".copy", CloudFile + ".former");
        Close(ben);
        File.Move(CloudFile + ".former", CloudFile + ".copy", overwrite: true);
        // Sets an undamaged file aside for the second half of the test, which starts again from
        // the moment after the deletion.
        File.Copy(CloudFile, CloudFile + ".lost");
        Damage(CloudFile, "accounts");
        Damage(CloudFile, "maps");
        var noa = Open("a", time);
        Assert.NotNull(noa.DamagedFile);
        await CheckPractised(noa, 10);
        // The repair read a backup that still knew Ben, and yet must not bring him back.
        using (Backend.SqliteStore saved = new(CloudFile))
            Assert.False(Contains(saved, uid));
        Close(noa);
        File.Move(CloudFile + ".lost", CloudFile, overwrite: true);

        // Somebody keeps writing.
        noa = Open("a", time);
        await Until(() =>
        {
            // Each attempt moves the clock by a minute and writes again. There is no quiet time,
            // and the backup must be replaced all the same.
            time.Now += TimeSpan.FromMinutes(1);
            noa.Database.Root.Child("v1/x").SetValueAsync(time.Now.Ticks).Wait();
            return !IsInBackup(uid);
        });
        await CheckPractised(noa, 10);
    }

    [Fact]
    public async Task ABackupOmitsAnAccountDeletedMeanwhile()
    {
        SteppedTime time = new();
        var uid = await Practise(Open("a", time), 0, 10, close: false);
        var (copy, draft) = (new FileInfo(CloudFile + ".copy"), new FileInfo(CloudFile + ".copy.new"));
        using (Backend.SqliteStore other = new(CloudFile))
        {
            other.Write(() =>
            {
                // Waits up to 1000 times 10 milliseconds, inside the write, for the draft of the
                // backup. The deletion is thus recorded after the copying has begun.
                for (var i = 0; i < 1000 && !ExistsAfterASecond(draft, time); i++)
                    Thread.Sleep(10);
                Assert.True(Exists(draft));
                // Only the digest is recorded. The user's rows stay in the file, so the backup has
                // to leave them out by itself.
                return other.Execute("INSERT INTO deleted VALUES ($1)", Secrets.Digest(uid));
            });
        }

        await Until(() => Exists(copy));
        Assert.False(IsInBackup(uid));
        // Searches the raw bytes, because deleted rows can remain in unused parts of an SQLite
        // file where no query finds them.
        Assert.DoesNotContain("played 7", Encoding.Latin1.GetString(await File.ReadAllBytesAsync(copy.FullName)));
    }

    [Fact]
    public async Task DeletingAnAccountRemovesItFromEveryFile()
    {
        SteppedTime time = new();
        var (noa, ben) = (Open("a", time), Open("b", time));
        await Practise(noa, 0, 10, close: false);
        await Practise(ben, 0, 10, close: false);
        var secret = ben.Database.Root.Child($"v1/users/{ben.Accounts.CurrentUser!.Uid}/playlist");
        await secret.SetValueAsync("Zebra finches");
        await WaitForBackup(time);
        await ben.Accounts.DeleteAsync();
        Close(ben);
        Close(noa);
        Assert.Empty(FindTraces("Zebra finches"));
        await CheckPractised(Open("a", time), 10);
    }

    [Fact]
    public async Task ADeletedUserLeavesNoDamagedFileAndNoMail()
    {
        var options = Options("a") with { PrintCertificate = static _ => [1] };
        EmailCredential noa = new("noa@example.org", "four strings");
        var cloud = Open(options);
        await cloud.Accounts.CreateUserAsync(noa);
        await Practise(cloud, 0, 10, close: false);
        // Both diplomas go to the same address, so the mails to remove can only be told apart by
        // the account that sent them.
        await SendDiploma("Noa");
        await cloud.Accounts.SignOutAsync();
        var ben = (await cloud.Accounts.SignInAnonymouslyAsync()).Uid;
        await cloud.Database.Root.Child($"v1/users/{ben}/playlist").SetValueAsync("Zebra finches");
        await SendDiploma("Ben");
        Close(cloud);
        Damage(CloudFile, "mailboxes");

        cloud = Open(options);
        // Shows that there is something to remove: the text exists before the deletion, which must
        // also reach the file set aside by the repair.
        Assert.NotEmpty(FindTraces("Zebra finches"));
        Assert.NotNull(cloud.DamagedFile);
        await cloud.Accounts.DeleteAsync();
        Close(cloud);
        Assert.Empty(FindTraces("Zebra finches"));
        Assert.Empty(FindTraces("Congratulations, Ben"));
        Assert.Single(FindTraces("Congratulations, Noa"));
        cloud = Open(options);
        await cloud.Accounts.SignInAsync(noa);
        await CheckPractised(cloud, 10);

        Task SendDiploma(string name) => cloud.Functions.CallAsync("pdf_export", new Dictionary<string, object?>
        {
            ["userName"] = name, ["userEmail"] = "family@example.org",
        });
    }

    /// <summary>
    /// The backup must not exist yet, or this returns at the first look.
    /// </summary>
    private Task WaitForBackup(SteppedTime time) => Until(() => ExistsAfterASecond(new(CloudFile + ".copy"), time));

    /// <summary>Whether the file appears. The cloud may notice the last write late, and then waits until there are no
    /// more.</summary>
    private static bool ExistsAfterASecond(FileInfo file, SteppedTime time)
    {
        time.Now += TimeSpan.FromSeconds(1);
        return Exists(file);
    }

    private static bool Exists(FileInfo file)
    {
        // FileInfo keeps what it read first, so without a refresh a file created later would stay
        // invisible. An empty file does not count, as its content is still to come.
        file.Refresh();
        return file is { Exists: true, Length: > 0 };
    }

    private bool IsInBackup(string uid)
    {
        var look = CloudFile + ".look";
        // Looks into a copy, so that opening it as a store cannot change the backup or leave a log
        // beside it.
        File.Copy(CloudFile + ".copy", look, overwrite: true);
        using Backend.SqliteStore copy = new(look);
        return Contains(copy, uid);
    }

    private static bool Contains(Backend.SqliteStore file, string uid) =>
        file.QueryValue("SELECT 1 FROM accounts WHERE uid = $1", uid) is not null ||
        file.QueryValue("SELECT 1 FROM maps WHERE path LIKE $1", $"%{uid}%") is not null;

    [Fact]
    public async Task LeavesAFileOfANewerVersionUnchanged()
    {
        await Practise(Open("a"), 0, 10);
        ChangeFormat(+1);
        var before = await File.ReadAllBytesAsync(CloudFile);
        Assert.Contains("newer", Assert.Throws<CloudException>(() => Open("a")).Message);
        Assert.Equal(before, await File.ReadAllBytesAsync(CloudFile));
        // A newer file is not a damaged one, so nothing may be set aside under a numbered name.
        Assert.Empty(Directory.GetFiles(Folder, "cloud.db.*-1"));
        ChangeFormat(-1);
        await CheckPractised(Open("a"), 10);

        // SQLite stores its application id there.
        void ChangeFormat(int by)
        {
            using var file = File.Open(CloudFile, FileMode.Open);
            // The id takes bytes 68 to 71 with the highest first, so changing byte 71 by one
            // changes the number by one. Reading moves the position, which is why it is set twice.
            file.Position = 71;
            var format = file.ReadByte();
            file.Position = 71;
            file.WriteByte((byte)(format + by));
        }
    }

    /// <summary>
    /// Writes the entries from (included) to to (excluded) for the current user, signing in
    /// anonymously only if there is none. A second call with the same open cloud therefore
    /// continues the same user's entries, as with 0 to 1200 and then 1200 to 1210.
    /// </summary>
    private async Task<string> Practise(Cloud cloud, int from, int to, bool close = true)
    {
        var uid = (cloud.Accounts.CurrentUser ?? await cloud.Accounts.SignInAnonymouslyAsync()).Uid;
        for (var i = from; i < to; i++)
            await cloud.Database.Root.Child($"v1/users/{uid}/{i}").SetValueAsync($"played {i}");
        _session = await File.ReadAllTextAsync(Path.Combine(cloud.Options.DeviceFolder, "session"));
        if (close)
            Close(cloud);
        return uid;
    }

    /// <summary>
    /// Compares values and order, so additional, missing or moved entries fail. The user must be
    /// signed in. The default of -1 leaves nothing out; a count of 1210 without 7 expects 1209
    /// values.
    /// </summary>
    private static async Task CheckPractised(Cloud cloud, int count, int without = -1)
    {
        var mine = await cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}").GetValueAsync();
        Assert.Equal(
            Enumerable.Range(0, count).Where(i => i != without).Select(i => $"played {i}"),
            mine.Children.Select(c => c.Value));
    }
}
