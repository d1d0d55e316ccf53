namespace RibbonRoom;

/// <summary>The kind of account a player is linked to.</summary>
public enum AuthType
{
    NONE,
    PASSWORD,
    PLAYGAMES,
    FACEBOOK,
    APPLE,
}

/// <summary>The saved link to an account. It holds ids, no secrets.</summary>
public sealed class AuthenticationEntity
{
    public AuthType AuthType;
    public string? EmailUserID;
    public string? PlayGamesUserID;
    public string? FacebookUserID;
    public string? AppleUserID;

    /// <summary>Whose game is played here: the account of the last login that worked, also after it was left or deleted.</summary>
    public string? LastUserID;

    /// <summary>The backend has forgotten the link, and she doesn't know it yet.</summary>
    public bool IsLossUntold;

    /// <summary>
    /// The account whose shared game goes when she has her data deleted, also after she has left it. While no login has worked it is the first
    /// that she tried, as the answer may have got lost.
    /// </summary>
    public AuthType DeletedAuthType;
    public string? DeletedUserID;

    public bool IsAnonymous() => AuthType == AuthType.PASSWORD;

    public string GetPlatformUserID(AuthType authType) =>
        authType switch
        {
            AuthType.PASSWORD => EmailUserID,
            AuthType.PLAYGAMES => PlayGamesUserID,
            AuthType.FACEBOOK => FacebookUserID,
            AuthType.APPLE => AppleUserID,
            _ => null,
        } ?? "";

    public void SetSocialPlatformID(AuthType authType, string platformUserID)
    {
        AuthType = authType;
        if (authType == AuthType.PLAYGAMES)
            PlayGamesUserID = platformUserID;
        else if (authType == AuthType.FACEBOOK)
            FacebookUserID = platformUserID;
        else if (authType == AuthType.APPLE)
            AppleUserID = platformUserID;
    }

    public void ClearSocialPlatformIDs() => PlayGamesUserID = FacebookUserID = AppleUserID = "";
}
