using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// Stores the saves that players share between devices through a linked account. Each request names the account that the game considers
// linked, because the response to the last login or logout may be lost. Saves without a linked account are not stored.
public sealed partial class LocalServer
{
    private HttpResponse RespondToSaveUpload(HttpRequest httpRequest, SaveUploadRequest? request)
    {
        var account = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        var response = new SaveUploadResponse { time = CurrentTimeMs, country = country() };
        if (account == null)
        {
            // A new player uploads a save before the account exists. The request is accepted, but the save is not stored.
            var isNewPlayer = GetTokenFromRequest(httpRequest) == "" && FindAccount(request?.corvane_id ?? "") == null;
            return isNewPlayer ? CreateResponse(response) : CreateErrorResponse();
        }
        var file = GetCloudSaveFileName(request);
        if (file != null)
            UpdateCloudSave(file, account, request!, response);
        return CreateResponse(response);
    }

    private void UpdateCloudSave(string file, LocalServerAccount account, SaveUploadRequest request, SaveUploadResponse response)
    {
        // If the shared save was deleted on another device, it is not created again.
        var isStillShared = file == account.save && files.Read(file) != null;
        if (isStillShared)
        {
            if (request.board != "")
                StoreUploadedSaveUnlessStoredSaveIsAhead(file, account, request, response);
            return;
        }
        // A server inside the game never reports the link as lost, because the real backend may still know it.
        response.is_link_lost = !isServerInsideGame;
    }

    /// <summary>
    /// Links the account and returns its shared save. This request never replaces an existing shared save, because that save may belong to
    /// another player, and the game may not receive this response.
    /// </summary>
    private HttpResponse LinkAccount(HttpRequest httpRequest, SaveUploadRequest? request)
    {
        var file = GetCloudSaveFileName(request);
        if (request is not { board.Length: > 0 } || file == null)
            return CreateErrorResponse(400);
        var account = FindAuthenticatedAccount(httpRequest, request.corvane_id);
        if (account == null)
            return CreateErrorResponse();
        account.LinkCloudSave(file);
        SaveAccount(request.corvane_id, account);

        var response = new SaveUploadResponse { time = CurrentTimeMs, country = country() };
        var storedSave = ReadJsonFile<LocalServerSave>(file);
        if (storedSave == null)
        {
            AllowPlayerToDeleteSaveFile(file, account, request.corvane_id);
            StoreSave(file, LocalServerSave.FromRequest(request), response);
        }
        else
        {
            response.new_board_data = storedSave.board;
            response.force_board_update = true;
        }
        return CreateResponse(response);
    }

    /// <summary>
    /// Stores the shared save for the last time before the game unlinks the account. The server keeps the link until the game's requests no
    /// longer name a linked account, because the game may not receive this response.
    /// </summary>
    private HttpResponse UnlinkAccount(HttpRequest httpRequest, SaveUploadRequest? request)
    {
        var account = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        if (account == null)
            return CreateErrorResponse();
        var file = GetCloudSaveFileName(request);
        var isStillShared = file != null && file == account.save && files.Read(file) != null;
        if (isStillShared && request!.board != "")
            StoreUploadedSaveUnlessStoredSaveIsAhead(file!, account, request, new());
        return CreateResponse(new SaveUploadResponse { time = CurrentTimeMs, country = country() });
    }

    /// <summary>Deletes the player's account. The shared save of a linked account is deleted too if it belongs to the player.</summary>
    private HttpResponse DeleteAccount(HttpRequest httpRequest, SaveUploadRequest? request)
    {
        var account = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        if (account == null)
            return CreateErrorResponse();
        var sharedFile = GetCloudSaveFileName(request);
        if (sharedFile != null && account.SaveFilesPlayerCanDelete.Contains(sharedFile))
            files.Delete(sharedFile);
        files.Delete(GetAccountFileName(request!.corvane_id));
        return CreateResponse(new DeleteAccountResponse { is_success = true });
    }

    /// <summary>Returns the file with the shared save of the linked account that the request names, or null if it names none.</summary>
    private static string? GetCloudSaveFileName(SaveUploadRequest? request) =>
        request is { auth_type: > AuthType.PASSWORD, platform_uid.Length: > 0 }
            ? CloudSaveFilePrefix + GetAccountFileName($"{(int)request.auth_type}:{request.platform_uid}")
            : null;

    /// <summary>If the stored save has progressed further, it is kept and returned instead.</summary>
    private void StoreUploadedSaveUnlessStoredSaveIsAhead(
        string file,
        LocalServerAccount account,
        SaveUploadRequest request,
        SaveUploadResponse response
    )
    {
        AllowPlayerToDeleteSaveFile(file, account, request.corvane_id);
        var sentSave = LocalServerSave.FromRequest(request);
        var storedSave = ReadJsonFile<LocalServerSave>(file);
        if (storedSave != null && storedSave.HasMoreProgressThan(sentSave))
        {
            response.new_board_data = storedSave.board;
            return;
        }
        StoreSave(file, sentSave, response);
    }

    private void AllowPlayerToDeleteSaveFile(string file, LocalServerAccount account, string accountId)
    {
        var wasNotAllowedBefore = account.SaveFilesPlayerCanDelete.Add(file);
        if (wasNotAllowedBefore)
            SaveAccount(accountId, account);
    }

    private void StoreSave(string file, LocalServerSave save, SaveUploadResponse response)
    {
        files.Write(file, JsonUtils.SerializeWithRetries(save));
        response.is_updated = true;
    }
}
