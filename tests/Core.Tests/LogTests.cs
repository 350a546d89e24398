/*
 * Checks the text and level of log lines, the exception type of each failed check, and that
 * listeners are isolated from each other. Capture adds a list to the static LogOutput.LineWritten
 * event, runs an action and returns the lines heard meanwhile. As the event is shared, handlers
 * are removed in finally blocks, even if an assertion fails.
 */
using System.Net;

namespace Core.Tests;

public sealed class LogTests
{
    [Fact]
    public void EveryLogCallWritesOneLine()
    {
        var lines = Capture(() =>
        {
            // Message must write braces as they are, whereas Format fills them in.
            Log.Message("{0}");
            Log.Format("{0} of {1}", 3, 5);
            Log.Warning("w");
            Log.Error(new InvalidOperationException("e"));
        });

        Assert.Equal(
            [(LogLevel.Message, "{0}\n"), (LogLevel.Message, "3 of 5\n"), (LogLevel.Warning, "w\n")],
            lines.Take(3).Select(l => (l.Level, l.Text)));
        Assert.Equal(LogLevel.Error, lines[3].Level);
        Assert.StartsWith("System.InvalidOperationException: e", lines[3].Text);
    }

    /// <summary>The failure was already logged by the connection.</summary>
    [Fact]
    public void LogsNetworkFailuresAsMessages()
    {
        HttpRequestException refused = new(HttpRequestError.ConnectionError, "refused");
        (Exception Failure, LogLevel Level)[] cases =
        [
            (refused, LogLevel.Message), (new FileNotFoundException("song", refused), LogLevel.Message),
            (new TaskCanceledException("", new TimeoutException()), LogLevel.Message),
            (new HttpRequestException("", null, HttpStatusCode.BadGateway), LogLevel.Message),
            (new HttpRequestException("", null, HttpStatusCode.NotFound), LogLevel.Error),
            (new TimeoutException(), LogLevel.Error), (new FormatException(), LogLevel.Error),
        ];
        // The tasks have already failed and the lines are read straight afterwards, so LogErrors
        // must log a finished task before it returns.
        var lines = Capture(() => Array.ForEach(cases, static c => Task.FromException(c.Failure).LogErrors()));
        Assert.Equal(cases.Select(static c => c.Level), lines.Select(static line => line.Level));
    }

    [Fact]
    public void EachKindOfFailedCheckHasItsOwnException()
    {
        Assert.Throws<Contract.AssertionException>(() => Contract.Assert(false));
        var broken = Assert.Throws<Contract.PreconditionException>(() => Contract.Precondition(false, "why"));
        Assert.Equal("why", broken.Message);
        var calls = 0;
        // The condition is false when first evaluated and would be true the second time, so this
        // also catches a double evaluation.
        Assert.Throws<Contract.PostconditionException>(() => Contract.Postcondition(() => calls++ > 0));
        Assert.Equal(1, calls);
    }

    [Fact]
    public void AFailingListenerDoesNotAffectOthers()
    {
        // Fail is added before the capturing list and so is called first; a plain multicast call
        // would stop at its exception and leave the list empty.
        LogOutput.LineWritten += Fail;
        try
        {
            Assert.Single(Capture(() => LogOutput.WriteException(new FormatException())));
        }
        finally
        {
            LogOutput.LineWritten -= Fail;
        }

        static void Fail(LogLine line) => throw new InvalidOperationException("listener");
    }

    private static List<LogLine> Capture(Action action)
    {
        List<LogLine> lines = [];
        LogOutput.LineWritten += lines.Add;
        try
        {
            action();
        }
        finally
        {
            // This creates a second delegate, but delegates with the same target and method are
            // equal, so the one added above is removed.
            LogOutput.LineWritten -= lines.Add;
        }

        return lines;
    }
}
