using MailKit.Net.Smtp;
using MimeKit;
using MimeKit.Utils;

namespace CloudServer;

/// <summary>Delivers the mails in the outbox to the mail server. A mail that fails stays there and is tried again, with
/// growing pauses. It doesn't delay the others.</summary>
internal sealed class MailDelivery(Outbox outbox, MailServer server, TimeProvider time) : BackgroundService
{
    private const int MinPauseSeconds = 5;
    private const int MaxPauseSeconds = 10 * 60;

    /// <summary>How many mails are delivered before the folder is read again.</summary>
    private const int BatchSize = 20;

    /// <summary>The lowest code with which a mail server says that trying again is useless.</summary>
    private const int MinPermanentErrorCode = 500;

    private readonly SemaphoreSlim _newMail = new(0);

    /// <summary>The mails that couldn't be delivered yet, by path, with the time of the next attempt.</summary>
    private readonly Dictionary<string, (int Tries, Backoff Pauses, DateTimeOffset Next)> _failed = [];
    private string? _lastError;

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        outbox.MailAdded += () =>
        {
            // One signal is enough for several mails.
            if (_newMail.CurrentCount == 0)
                _newMail.Release();
        };
        Backoff pauses = new(MinPauseSeconds, MaxPauseSeconds);
        while (!stoppingToken.IsCancellationRequested)
        {
            var pause = Timeout.InfiniteTimeSpan;
            if (!await DeliverAsync(stoppingToken))
            {
                pause = pauses.NextPause();
            }
            else
            {
                pauses = new(MinPauseSeconds, MaxPauseSeconds);
                if (_failed.Count > 0)
                    pause = AtLeastASecond(_failed.Values.Min(static mail => mail.Next) - time.GetUtcNow());
            }

            await _newMail.WaitAsync(pause, stoppingToken);
        }
    }

    private static TimeSpan AtLeastASecond(TimeSpan pause) =>
        pause > TimeSpan.FromSeconds(1) ? pause : TimeSpan.FromSeconds(1);

    /// <summary>Delivers all mails that are due. Returns false if the mail server can't be reached.</summary>
    private async Task<bool> DeliverAsync(CancellationToken end)
    {
        SmtpClient? client = null;
        try
        {
            while (FindDue() is { Count: > 0 } due)
            {
                foreach (var mail in due)
                {
                    if (client is not { IsConnected: true })
                    {
                        client?.Dispose();
                        client = null;
                        client = await server.ConnectAsync(end);
                    }

                    await DeliverAsync(client, mail, end);
                    // Leave the socket's thread, which serves all devices, before the folder is read.
                    await Task.Yield();
                }
            }

            if (client is { IsConnected: true })
                await client.DisconnectAsync(quit: true, end);
            return true;
        }
        catch (Exception error)
        {
            if (!end.IsCancellationRequested)
                LogOnce("Not delivered yet", error);
            return false;
        }
        finally
        {
            client?.Dispose();
        }
    }

    /// <summary>Returns the next mails to deliver, those that were refused before at the end. Deletes mails whose links
    /// have expired.</summary>
    private List<string> FindDue()
    {
        var mails = outbox.MailPaths.ToList();
        foreach (var missing in _failed.Keys.Except(mails).ToList())
            _failed.Remove(missing);
        foreach (var expired in mails.Where(mail => Outbox.IsExpired(mail, time.GetUtcNow())))
        {
            Log.Error("[Mail] A mail could not be delivered for a day, and is given up.");
            FileRetry.Delete(expired);
        }

        var now = time.GetUtcNow();
        return
        [
            .. mails.Where(File.Exists).Select(mail => (Mail: mail, Before: _failed.GetValueOrDefault(mail)))
                .Where(mail => mail.Before.Next <= now).OrderBy(static mail => mail.Before.Tries)
                .Select(static mail => mail.Mail).Take(BatchSize),
        ];
    }

    private async Task DeliverAsync(SmtpClient client, string path, CancellationToken end)
    {
        try
        {
            var mail = await MimeMessage.LoadAsync(path, end);
            // Headers that are added when a mail is written to a folder.
            mail.Headers.RemoveAll("X-Sender");
            mail.Headers.RemoveAll("X-Receiver");
            mail.MessageId ??= MimeUtils.GenerateMessageId();
            var needsUnicode = mail.To.Mailboxes.Any(static to => Outbox.NeedsUnicode(to.Address));
            await client.SendAsync(new FormatOptions { International = needsUnicode }, mail, end);
            FileRetry.Delete(path);
            _lastError = null;
        }
        catch (SmtpCommandException error) when (
            error.ErrorCode == SmtpErrorCode.RecipientNotAccepted && (int)error.StatusCode >= MinPermanentErrorCode)
        {
            LogOnce("Refused for good", error);
            FileRetry.Delete(path);
        }
        catch (Exception error) when (!end.IsCancellationRequested)
        {
            LogOnce("Not delivered yet", error);
            var (tries, pauses, _) = _failed.GetValueOrDefault(path);
            pauses ??= new(MinPauseSeconds, MaxPauseSeconds);
            // If the mail server has closed the connection, another mail may have been the reason.
            // A mail that has failed before is suspected in any case.
            var isToBlame = client.IsConnected || tries > 0;
            _failed[path] = (tries + 1, pauses, time.GetUtcNow() + (isToBlame ? pauses.NextPause() : TimeSpan.Zero));
        }
    }

    private void LogOnce(string message, Exception error)
    {
        if (error.Message != _lastError)
            Log.Error($"[Mail] {message}: {_lastError = error.Message}");
    }
}
