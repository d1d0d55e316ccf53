using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The game that a player shares between her devices. Each save says whether it is linked: the answer to a login or logout may have got lost.
// Nothing is kept of one that isn't: it lies on her own disk.
public sealed partial class LocalServer
{
    private HttpResponse Save(HttpRequest message, DataSaveRequest? request)
    {
        var holder = FindHolder(message, request?.corvane_id);
        // A new player's game is sent before she has an account.
        if (holder == null && (TokenOf(message) != "" || Find(request?.corvane_id ?? "") != null))
            return Refused();
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (holder != null && SharedBy(request) is { } file)
        {
            // What she has had deleted on one device, the others don't bring back.
            // The game's own town stands in where no server has an address. One that has may still know her.
            if (file != holder.save || files.Read(file) == null)
                answer.is_link_lost = !isHerOwn;
            else if (request!.board != "")
                Merge(file, holder, request, answer);
        }
        return Ok(answer);
    }

    /// <summary>
    /// Brings the shared game. The one that is played there takes its place only with a later save: it may be another player's, and she may never
    /// hear the answer.
    /// </summary>
    private HttpResponse Link(HttpRequest message, DataSaveRequest? request)
    {
        if (request is not { board.Length: > 0 } || SharedBy(request) is not { } file)
            return Refused(400);
        if (FindHolder(message, request.corvane_id) is not { } account)
            return Refused();
        // Which game an older account owns is told by the login before this one.
        account.own_saves = account.OwnSaves;
        account.save = file;
        Keep(request.corvane_id, account);
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (Read<CloudSave>(file) is { } kept)
            (answer.new_board_data, answer.force_board_update) = (kept.board, true);
        else
            Merge(file, account, request, answer);
        return Ok(answer);
    }

    /// <summary>
    /// It comes with her last save. The next ones name no account: should they do so after all, she has not heard the answer, and goes on as before.
    /// </summary>
    private HttpResponse Unlink(HttpRequest message, DataSaveRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        if (request!.board != "" && SharedBy(request) is { } file && file == account.save && files.Read(file) != null)
            Merge(file, account, request, new());
        return Ok(new DataSaveResponse { time = Now, country = country() });
    }

    /// <summary>Of a linked kind it also deletes the shared game, if that is hers.</summary>
    private HttpResponse Clear(HttpRequest message, DataSaveRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        if (SharedBy(request) is { } file && account.OwnSaves.Contains(file))
            files.Delete(file);
        files.Delete(FileOf(request!.corvane_id));
        return Ok(new ClearSaveResponse { is_success = true });
    }

    /// <summary>Where the game lies that the named account shares; none if the request names no account.</summary>
    private static string? SharedBy(DataSaveRequest? request) =>
        request is { auth_type: > AuthType.PASSWORD, platform_uid.Length: > 0 }
            ? SavePrefix + FileOf($"{(int)request.auth_type}:{request.platform_uid}")
            : null;

    /// <summary>Keeps the latest game unless the one before is further on, and then answers with that.</summary>
    private void Merge(string file, LocalServerAccount account, DataSaveRequest request, DataSaveResponse answer)
    {
        if (account.OwnSaves.Add(file))
            Keep(request.corvane_id, account);
        var sent = CloudSave.Of(request);
        if (Read<CloudSave>(file) is { } kept && kept.IsFurtherThan(sent))
        {
            answer.new_board_data = kept.board;
            return;
        }
        files.Write(file, JsonUtils.ForceSerializeToJson(sent));
        answer.is_updated = true;
    }
}
