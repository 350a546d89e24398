/*
 * Tests the mails that a server sends for accounts, with the test itself as the mail server.
 * Prepare gives the server the port of a local listener and the address for links. Nobody can
 * connect until a test starts the listener, and ReceiveAsync then plays one SMTP conversation and
 * returns the accepted mail. Until they are delivered or refused for good, mails wait as files in
 * the outbox.
 */
using System.Net;
using System.Net.Sockets;
using System.Text.RegularExpressions;
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class MailTests : DevicesTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    /// <summary>
    /// An initializer runs before the constructor of the base class, so Prepare can use the port
    /// whenever it is called.
    /// </summary>
    private readonly OwnPort _port = new();
    private readonly TcpListener _post;

    public MailTests() => _post = new(IPAddress.Loopback, _port.Number);

    /// <summary>
    /// The second address has a letter outside ASCII before the @, which a mail server has to
    /// support by SMTPUTF8.
    /// </summary>
    [Theory]
    [InlineData("noa@example.org")]
    [InlineData("zoë@example.org")]
    public async Task AForgottenPasswordCanBeResetByMail(string address)
    {
        _post.Start();
        var (own, elsewhere) = (Open("a"), Open("b"));
        await own.Accounts.CreateUserAsync(new(address, "four strings"));
        List<Mail> leaked = [];
        elsewhere.Accounts.MailArrived += leaked.Add;
        await elsewhere.Accounts.SendPasswordResetAsync(address);
        var (to, text) = await ReceiveAsync();
        Assert.Equal(address, to);
        Assert.Contains("\nhttps://cloud.example/account/resetPassword?code=", text);
        var code = Regex.Match(text, @"code=(\S+)").Groups[1].Value;
        await elsewhere.Accounts.ResetPasswordAsync(code, "another one");
        await elsewhere.Accounts.SignInAsync(new(address, "another one"));
        // The new password also ends the session on the device that created the account.
        await Until(() => own.Accounts.CurrentUser is null);
        // Only the mailbox may know the link.
        Assert.Empty(leaked);
    }

    /// <summary>
    /// In SMTP, 450 is a temporary refusal, so that mail stays in the outbox and 1 of 2 is left.
    /// 550 is final, so none is left.
    /// </summary>
    [Theory]
    [InlineData("450 not now", 1)]
    [InlineData("550 who?", 0)]
    public async Task RetriesAMailWithoutBlockingOthers(string refusal, int left)
    {
        var device = Open("a");
        await device.Accounts.CreateUserAsync(Noa);
        await device.Accounts.SendPasswordResetAsync("noa@example.org");
        await device.Accounts.SendVerificationAsync();
        // The listener hasn't started, so both mails are still files when the server is opened
        // again below.
        Close(device);
        Assert.Equal(2, Waiting().Length);
        _post.Start();
        Open("a");
        // Refuses the first recipient and returns only after the other mail has arrived over the
        // same connection.
        await ReceiveAsync(refusal);
        await Until(() => Waiting().Length == left);

        string[] Waiting() => Directory.GetFiles(Place.OutboxOf("a"), "*.eml");
    }

    protected override TestCloudLocation Prepare() => new RunningServer(
        Folder, "--Cloud:Mail:Host", "localhost", "--Cloud:Mail:Port", $"{_port.Number}",
        "--Cloud:Mail:Links", "https://cloud.example");

    /// <summary>Accepts one mail like a mail server.</summary>
    private async Task<(string To, string Text)> ReceiveAsync(string? refusal = null)
    {
        using var client = await _post.AcceptTcpClientAsync().WaitAsync(TimeSpan.FromSeconds(30));
        using StreamReader reader = new(client.GetStream());
        await using StreamWriter writer = new(client.GetStream()) { NewLine = "\r\n", AutoFlush = true };
        await writer.WriteLineAsync("220 ready");
        var to = "";
        while (await reader.ReadLineAsync() is { } line)
        {
            // A hyphen after the code announces a further line of the answer, and a space marks
            // the last one.
            var answer = line == "DATA" ? "354 go on"
                : line.StartsWith("EHLO", StringComparison.Ordinal) ? "250-8BITMIME\r\n250 SMTPUTF8" : "250 ok";
            // The refusal is used once and then cleared, so the next recipient is accepted and
            // replaces the refused one in the result.
            if (line.StartsWith("RCPT", StringComparison.Ordinal))
                (to, answer, refusal) = (Regex.Match(line, "<(.*)>").Groups[1].Value, refusal ?? answer, null);
            await writer.WriteLineAsync(answer);
            if (line != "DATA")
                continue;
            // The text ends with a line that holds only a dot. Its lines are joined by a plain
            // line feed, which the test for the link expects.
            List<string> text = [];
            while (await reader.ReadLineAsync() is { } next && next != ".")
                text.Add(next);
            await writer.WriteLineAsync("250 ok");
            return (to, string.Join('\n', text));
        }

        throw new EndOfStreamException();
    }
}
