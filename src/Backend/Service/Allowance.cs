namespace Backend;

/// <summary>How much each account may have written in a day. No learner comes near it, but a stranger could fill the
/// disk.</summary>
/// <param name="ofDay">Bytes, as they come over the connection.</param>
internal sealed class Allowance(long ofDay, TimeProvider time)
{
    private const int MostAccounts = 10_000;

    /// <summary>Whoever says more has something kept.</summary>
    private const int LongestQuestion = 1000;

    private readonly Dictionary<string, (double Taken, DateTimeOffset Time)> _accounts = [];

    /// <exception cref="LaterException">It is used up, and grows again little by little.</exception>
    public void Count(Caller caller, CallData call, bool isChange)
    {
        if (!isChange && call.Length <= LongestQuestion)
            return;
        var account = caller.Uid ?? caller.Address;
        var now = time.GetUtcNow();
        var (taken, since) = _accounts.GetValueOrDefault(account, (0, now));
        taken = Math.Max(0, taken - ofDay * (now - since).Duration().TotalDays);
        if (taken + call.Length > ofDay)
            throw new LaterException("This account has had more written than anybody should need in a day.");
        if (_accounts.Count == MostAccounts)
            _accounts.Clear();
        _accounts[account] = (taken + call.Length, now);
    }
}
