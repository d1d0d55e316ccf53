namespace RibbonRoom;

/// <summary>The type of account to which the player's save is linked.</summary>
public enum AuthType
{
    NONE,
    PASSWORD,
    PLAYGAMES,
    FACEBOOK,
    APPLE,
}

/// <summary>The link between the player's save and an account. It contains ids but no secrets.</summary>
public sealed class AccountLinkEntity
{
    public AuthType AuthType;
    public string? EmailUserID;
    public string? PlayGamesUserID;
    public string? FacebookUserID;
    public string? AppleUserID;

    /// <summary>
    /// The id of the account of the last successful login. The save on this device belongs to this account, even after it was unlinked or
    /// deleted.
    /// </summary>
    public string? LastUserID;

    /// <summary>True if the backend no longer knows the link to the account, and the player has not been informed yet.</summary>
    public bool IsLossUntold;

    /// <summary>
    /// The account whose shared save is deleted when the player deletes all data, even after unlinking. This is the account of the last
    /// successful login. Before any successful login, it is the first account that the player tried to link, because the backend may have
    /// accepted the login although its response was lost.
    /// </summary>
    public AuthType DeletedAuthType;
    public string? DeletedUserID;

    public (AuthType AuthType, string UserId) GetOwnerOfCloudSave() => (DeletedAuthType, DeletedUserID ?? "");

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

    public void LinkPlatformUser(AuthType authType, string platformUserID)
    {
        AuthType = authType;
        if (authType == AuthType.PLAYGAMES)
            PlayGamesUserID = platformUserID;
        else if (authType == AuthType.FACEBOOK)
            FacebookUserID = platformUserID;
        else if (authType == AuthType.APPLE)
            AppleUserID = platformUserID;
    }

    public void ClearPlatformUserIds() => PlayGamesUserID = FacebookUserID = AppleUserID = "";
}
