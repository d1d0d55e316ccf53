/*
 * Handles sign-ins, level reports and profile changes for accounts that are stored as one JSON
 * file each. SignIn and RespondToPlayerLevelReport check the level signature before they look at
 * the account, and both end in SaveReportedPlayerLevel, which writes the file and builds the
 * response. UpdateProfile relies on the token alone. Changes to an account object last only if
 * SaveAccount follows them.
 */
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

public sealed partial class LocalServer
{
    // The file name is a hash, because the id comes from a request and may contain any characters.
    private static string GetAccountFileName(string id) => $"{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))}.json";

    private LocalServerAccount? FindAccount(string id) => ReadJsonFile<LocalServerAccount>(GetAccountFileName(id));

    /// <summary>
    /// Returns the account if the request contains its token. The id and the password do not prove who sent the request, because the
    /// password is derived from the id.
    /// </summary>
    private LocalServerAccount? FindAuthenticatedAccount(HttpRequest request, string? id)
    {
        if (string.IsNullOrEmpty(id))
            return null;
        var account = FindAccount(id);
        // An unknown account and a wrong token both give null, so callers answer them alike.
        return account != null && account.IsValidToken(GetTokenFromRequest(request)) ? account : null;
    }

    private static string GetTokenFromRequest(HttpRequest request) => request.Headers.GetValueOrDefault("Authorization", "");

    private void SaveAccount(string id, LocalServerAccount account) =>
        files.Write(GetAccountFileName(id), JsonUtils.SerializeWithRetries(account));

    /// <summary>
    /// A missing body or id gives false. The attribute lets callers use the request without another
    /// null check once this has returned true.
    /// </summary>
    private bool HasValidPlayerLevelSignature([NotNullWhen(true)] SigninRequest? signInRequest) =>
        !string.IsNullOrEmpty(signInRequest?.corvane_id)
        && PlayerLevelSignature.IsValid(signInRequest.kdw, signInRequest.level, signInRequest.xp, secret);

    // If the account exists but the player has no token, the response that contained the token was lost. The server then accepts the
    // player's key instead.
    private HttpResponse SignIn(HttpRequest request, SigninRequest? signInRequest, bool isCreationRequest)
    {
        if (!HasValidPlayerLevelSignature(signInRequest))
            return CreateErrorResponse(403);
        var key = request.Headers.GetValueOrDefault(BackendClient.AccountKeyHeader, "");
        var account = FindAccount(signInRequest.corvane_id);
        // Only a creation request makes a missing account; an ordinary sign-in gets 404.
        if (account == null)
            return isCreationRequest ? SaveReportedPlayerLevel(signInRequest, CreateAccount(signInRequest, key)) : CreateErrorResponse(404);

        var isAuthenticated = account.IsValidToken(GetTokenFromRequest(request)) || account.IsValidAccountKey(key);
        var asksToReplaceLostKey = isCreationRequest && key != "";
        // Inside the game, a creation request that brings a key is accepted even if neither its
        // token nor its key matches. The sent key then replaces the stored one.
        var canReplaceLostKey = asksToReplaceLostKey && isServerInsideGame;
        if (!isAuthenticated && !canReplaceLostKey)
            return CreateErrorResponse();
        // A request without the header must not overwrite the stored key with an empty one.
        if (key != "")
            account.SetAccountKey(key);
        return SaveReportedPlayerLevel(signInRequest, account);
    }

    /// <summary>
    /// Does not write the file; SignIn passes the result to SaveReportedPlayerLevel, which does.
    /// </summary>
    private LocalServerAccount CreateAccount(SigninRequest signInRequest, string key)
    {
        var account = LocalServerAccount.Create(signInRequest.password, signInRequest.level, CurrentTimeMs);
        account.SetAccountKey(key);
        return account;
    }

    private HttpResponse RespondToPlayerLevelReport(HttpRequest request, SigninRequest? signInRequest)
    {
        if (!HasValidPlayerLevelSignature(signInRequest))
            return CreateErrorResponse(403);
        var account = FindAuthenticatedAccount(request, signInRequest.corvane_id);
        return account == null ? CreateErrorResponse() : SaveReportedPlayerLevel(signInRequest, account);
    }

    private HttpResponse SaveReportedPlayerLevel(SigninRequest signInRequest, LocalServerAccount account)
    {
        // Must run before account.level is overwritten, because it compares the old level with the
        // new one. If the minimum were 10, going from 9 to 10 would add the coupon, but going from
        // 10 to 11 would not.
        if (account.level < MinPlayerLevelForWelcomeCoupon && signInRequest.level >= MinPlayerLevelForWelcomeCoupon)
            account.coupons.Add(CreateWelcomeCoupon());
        account.level = signInRequest.level;
        account.is_tester = signInRequest.is_tester;
        account.public_id = GetPublicPlayerId(signInRequest.corvane_id);
        SaveAccount(signInRequest.corvane_id, account);
        return CreateResponseWithAccount(signInRequest.corvane_id, account);
    }

    private HttpResponse UpdateProfile(HttpRequest httpRequest, AccountUpdateRequest? request)
    {
        var account = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        if (account == null)
            return CreateErrorResponse();
        // An account was found, so the request had an id and cannot be null. Without a
        // display_name, the name stays and only is_tester is updated.
        if (request!.display_name is { } name)
        {
            // Checked before the name's validity, so a name that is both taken and invalid gets
            // 409. Both errors return before anything is saved.
            if (IsNameTaken(name, account))
                return CreateErrorResponse(409);
            if (NicknameValidator.FindErrorTextKey(name) != null)
                return CreateErrorResponse(406);
            account.display_name = name;
        }
        account.is_tester = request.is_tester;
        SaveAccount(request.corvane_id, account);
        return CreateResponseWithAccount(request.corvane_id, account);
    }

    /// <summary>
    /// Case is ignored for bots and players alike, so "Anna" is taken if "anna" exists.
    /// </summary>
    private bool IsNameTaken(string name, LocalServerAccount account) =>
        bots.IsBotName(name)
        || FindOtherAccountsWithDisplayName(account).Any(other => name.Equals(other.display_name, StringComparison.OrdinalIgnoreCase));

    internal void BackdateAccountCreation(string id, int days)
    {
        if (FindAccount(id) is not { } account)
            return;
        // An earlier creation time means an older account: 3 days subtract three times
        // MillisecondsPerDay.
        account.created -= (long)(days * MillisecondsPerDay);
        SaveAccount(id, account);
    }
}
