using static RibbonRoom.Backend.ApiModels;

namespace RibbonRoom.Backend;

// The game that a player shares between her devices. Nothing is kept of one who has linked no account: her save lies on her own disk.
public sealed partial class TownServer
{
    private HttpResponse Save(HttpRequest message, DataSaveRequest? request)
    {
        var holder = FindHolder(message, request?.corvane_id);
        // A new player's game is sent before she has an account.
        if (holder == null && (TokenOf(message) != "" || Find(request?.corvane_id ?? "") != null))
            return Refused();
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (request?.board is { Length: > 0 } && holder is { is_linked: true } account)
            Merge(account.save, request, answer);
        return Ok(answer);
    }

    private HttpResponse Link(HttpRequest message, DataSaveRequest? request)
    {
        if (request is not { auth_type: > AuthType.PASSWORD, platform_uid.Length: > 0, board.Length: > 0 })
            return Refused(400);
        if (FindHolder(message, request.corvane_id) is not { } account)
            return Refused();
        (account.save, account.is_linked) = (SavePrefix + FileOf($"{(int)request.auth_type}:{request.platform_uid}"), true);
        Keep(request.corvane_id, account);
        var answer = new DataSaveResponse { time = Now, country = country() };
        Merge(account.save, request, answer);
        answer.force_board_update = answer.new_board_data != null;
        return Ok(answer);
    }

    private HttpResponse Unlink(HttpRequest message, DataSaveRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        account.is_linked = false;
        Keep(request!.corvane_id, account);
        return Ok(new DataSaveResponse { time = Now, country = country() });
    }

    /// <summary>Of a linked kind it also deletes the shared game.</summary>
    private HttpResponse Clear(HttpRequest message, DataSaveRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        if (request!.auth_type > AuthType.PASSWORD && account.save != "")
            files.Delete(account.save);
        files.Delete(FileOf(request.corvane_id));
        return Ok(new ClearSaveResponse { is_success = true });
    }

    /// <summary>Keeps the latest game unless the one before is further on, and then answers with that.</summary>
    private void Merge(string file, DataSaveRequest request, DataSaveResponse answer)
    {
        var sent = TownSave.Of(request);
        if (Read<TownSave>(file) is { } kept && kept.IsFurtherThan(sent))
        {
            answer.new_board_data = kept.board;
            return;
        }
        files.Write(file, JsonUtils.ForceSerializeToJson(sent));
        answer.is_updated = true;
    }
}
