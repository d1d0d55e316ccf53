using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The game that a player shares between her devices. Each save says whether it is linked: the answer to a login or logout may have got lost.
// Nothing is kept of one that isn't: it lies on her own disk.
public sealed partial class LocalServer
{
    private HttpResponse ReceiveSave(HttpRequest httpRequest, DataSaveRequest? request)
    {
        var holder = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        // A new player's game is sent before she has an account.
        if (holder == null && (GetToken(httpRequest) != "" || FindAccount(request?.corvane_id ?? "") != null))
            return CreateErrorResponse();
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (holder != null && GetSharedSaveFile(request) is { } file)
        {
            // What she has had deleted on one device, the others don't bring back.
            // The game's own town stands in where no server has an address. One that has may still know her.
            if (file != holder.save || files.Read(file) == null)
                answer.is_link_lost = !isInsideGame;
            else if (request!.board != "")
                SaveUnlessStoredIsAhead(file, holder, request, answer);
        }
        return CreateResponse(answer);
    }

    /// <summary>
    /// Brings the shared game. The one that is played there takes its place only with a later save: it may be another player's, and she may never
    /// hear the answer.
    /// </summary>
    private HttpResponse LinkAccount(HttpRequest httpRequest, DataSaveRequest? request)
    {
        if (request is not { board.Length: > 0 } || GetSharedSaveFile(request) is not { } file)
            return CreateErrorResponse(400);
        if (FindAuthenticatedAccount(httpRequest, request.corvane_id) is not { } account)
            return CreateErrorResponse();
        // Which game an older account owns is told by the login before this one.
        account.own_saves = account.OwnSaves;
        account.save = file;
        SaveAccount(request.corvane_id, account);
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (ReadFile<CloudSave>(file) is { } kept)
            (answer.new_board_data, answer.force_board_update) = (kept.board, true);
        else
            SaveUnlessStoredIsAhead(file, account, request, answer);
        return CreateResponse(answer);
    }

    /// <summary>
    /// It comes with her last save. The next ones name no account: should they do so after all, she has not heard the answer, and goes on as before.
    /// </summary>
    private HttpResponse UnlinkAccount(HttpRequest httpRequest, DataSaveRequest? request)
    {
        if (FindAuthenticatedAccount(httpRequest, request?.corvane_id) is not { } account)
            return CreateErrorResponse();
        if (request!.board != "" && GetSharedSaveFile(request) is { } file && file == account.save && files.Read(file) != null)
            SaveUnlessStoredIsAhead(file, account, request, new());
        return CreateResponse(new DataSaveResponse { time = Now, country = country() });
    }

    /// <summary>Of a linked kind it also deletes the shared game, if that is hers.</summary>
    private HttpResponse DeleteAccount(HttpRequest httpRequest, DataSaveRequest? request)
    {
        if (FindAuthenticatedAccount(httpRequest, request?.corvane_id) is not { } account)
            return CreateErrorResponse();
        if (GetSharedSaveFile(request) is { } file && account.OwnSaves.Contains(file))
            files.Delete(file);
        files.Delete(GetFileName(request!.corvane_id));
        return CreateResponse(new ClearSaveResponse { is_success = true });
    }

    /// <summary>Where the game lies that the named account shares; none if the request names no account.</summary>
    private static string? GetSharedSaveFile(DataSaveRequest? request) =>
        request is { auth_type: > AuthType.PASSWORD, platform_uid.Length: > 0 }
            ? SavePrefix + GetFileName($"{(int)request.auth_type}:{request.platform_uid}")
            : null;

    /// <summary>Keeps the latest game unless the one before is further on, and then answers with that.</summary>
    private void SaveUnlessStoredIsAhead(string file, LocalServerAccount account, DataSaveRequest request, DataSaveResponse response)
    {
        if (account.OwnSaves.Add(file))
            SaveAccount(request.corvane_id, account);
        var sent = CloudSave.FromRequest(request);
        if (ReadFile<CloudSave>(file) is { } kept && kept.IsAheadOf(sent))
        {
            response.new_board_data = kept.board;
            return;
        }
        files.Write(file, JsonUtils.SerializeWithRetries(sent));
        response.is_updated = true;
    }
}
