namespace Tirro.Accounts;

/// <summary>The one controller of the account, which exists as long as the application runs.</summary>
public sealed class AuthenticationController : AuthenticationViewModel
{
    public static AuthenticationController Instance => Stage.GetState<State>().Controller
        ?? throw new InvalidOperationException("The main scene has not created the authentication controller yet.");

    protected override void WakeStep()
    {
        base.WakeStep();
        Stage.GetState<State>().Controller = this;
    }

    private sealed class State
    {
        public AuthenticationController? Controller { get; set; }
    }
}
