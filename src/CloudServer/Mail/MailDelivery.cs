using MailKit.Net.Smtp;
using MimeKit;
using MimeKit.Utils;

namespace CloudServer;

/// <summary>Hands what lies in the outbox to the mail server. What can't be delivered stays there and is tried again,
/// with longer and longer pauses, also after a restart.</summary>
internal sealed class MailDelivery(Outbox outbox, MailServer server, TimeProvider time) : BackgroundService
{
    private const int FirstPause = 5;
    private const int LongestPause = 10 * 60;

    /// <summary>The links in a mail work no longer.</summary>
    private static readonly TimeSpan Life = TimeSpan.FromDays(1);

    private readonly SemaphoreSlim _news = new(0);
    private string? _trouble;

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        outbox.Filled += () => _news.Release();
        Pauses pauses = new(FirstPause, LongestPause);
        while (!stoppingToken.IsCancellationRequested)
        {
            var pause = Timeout.InfiniteTimeSpan;
            if (await DeliverAsync(stoppingToken))
                (pauses, _trouble) = (new(FirstPause, LongestPause), null);
            else
                pause = pauses.Next();
            // A new mail is a reason to try them all.
            await _news.WaitAsync(pause, stoppingToken);
        }
    }

    /// <summary>False if some are left.</summary>
    private async Task<bool> DeliverAsync(CancellationToken end)
    {
        try
        {
            foreach (var old in outbox.Mails.Where(IsOver).ToList())
            {
                Log.Error("[Mail] A mail could not be delivered for a day, and is given up.");
                File.Delete(old);
            }

            if (outbox.Mails.ToList() is not { Count: > 0 } waiting)
                return true;
            using var post = await server.ConnectAsync(end);
            foreach (var mail in waiting)
                await DeliverAsync(post, mail, end);
            await post.DisconnectAsync(quit: true, end);
            return !outbox.Mails.Any();
        }
        catch (Exception error) when (!end.IsCancellationRequested)
        {
            Tell(error);
            return false;
        }
    }

    /// <summary>One that the mail server refuses must not hold up the others.</summary>
    private async Task DeliverAsync(SmtpClient post, string path, CancellationToken end)
    {
        try
        {
            var mail = await MimeMessage.LoadAsync(path, end);
            // Whoever writes mails to a folder notes there for whom they are.
            mail.Headers.RemoveAll("X-Sender");
            mail.Headers.RemoveAll("X-Receiver");
            mail.MessageId ??= MimeUtils.GenerateMessageId();
            var needsUnicode = mail.To.Mailboxes.Any(static to => Outbox.NeedsUnicode(to.Address));
            await post.SendAsync(new FormatOptions { International = needsUnicode }, mail, end);
            File.Delete(path);
        }
        catch (Exception error) when (post.IsConnected && !end.IsCancellationRequested)
        {
            Tell(error);
        }
    }

    private bool IsOver(string mail) => time.GetUtcNow() - File.GetLastWriteTimeUtc(mail) > Life;

    private void Tell(Exception error)
    {
        if (error.Message != _trouble)
            Log.Error($"[Mail] Not delivered yet: {_trouble = error.Message}");
    }
}
