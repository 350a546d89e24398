namespace Backend;

/// The credential belongs to another account, which one can sign in to with it.
public sealed class CredentialInUseException(EmailCredential credential)
    : CloudException(CloudError.CredentialInUse, "This email address is already in use by another account.")
{
    public EmailCredential Credential => credential;
}
