namespace VevazAzovaz.Backend;

/// <summary>The kind of account a player is linked to.</summary>
public enum AuthType
{
    NONE,
    PASSWORD,
    PLAYGAMES,
    FACEBOOK,
    APPLE,
}

/// <summary>The saved link to an account.</summary>
public sealed class AuthenticationEntity
{
    public AuthType AuthType;
    public string? EmailUserID;
    public string? PlayGamesUserID;
    public string? FacebookUserID;
    public string? AppleUserID;
}

/// <summary>Holds the player's account, which on the desktop is the anonymous one of this installation.</summary>
public sealed partial class CorvaneAuthController
{
    private const string AuthenticationLabel = "CorvaneAuthController";

    public AuthenticationEntity? AuthenticationEntity { get; private set; }

    public void Initialize(string deviceID)
    {
        AuthenticationEntity = JsonUtils.Load<AuthenticationEntity>(AuthenticationLabel);
        if (AuthenticationEntity != null)
            return;
        AuthenticationEntity = new() { AuthType = AuthType.PASSWORD, EmailUserID = deviceID };
        JsonUtils.SaveStringAndForceLocalPrefsToWrite(AuthenticationLabel, JsonUtils.ForceSerializeToJson(AuthenticationEntity), false);
    }
}
