namespace Tirro.Accounts;

/// <summary>The one through which everybody changes the account. It is there as long as the application runs.</summary>
public sealed class AuthenticationController : AuthenticationViewModel
{
    public static AuthenticationController Instance => Stage.Of<Running>().Controller
        ?? throw new InvalidOperationException("The main scene is not there yet.");

    protected override void WakeStep()
    {
        base.WakeStep();
        Stage.Of<Running>().Controller = this;
    }

    private sealed class Running
    {
        public AuthenticationController? Controller { get; set; }
    }
}
