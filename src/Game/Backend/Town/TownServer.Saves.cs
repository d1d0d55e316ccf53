using static RibbonRoom.Backend.ApiModels;

namespace RibbonRoom.Backend;

// The game that a player shares between her devices. Nothing is kept of one who has linked no account: her save lies on her own disk.
public sealed partial class TownServer
{
    private HttpResponse Save(DataSaveRequest? request)
    {
        var answer = new DataSaveResponse { time = Now, country = country() };
        if (request?.board is { Length: > 0 } && Find(request.corvane_id, request.password) is { is_linked: true } account)
            Merge(account.save, request, answer);
        return Ok(answer);
    }

    private HttpResponse Link(DataSaveRequest? request)
    {
        if (request is not { auth_type: > AuthType.PASSWORD, platform_uid.Length: > 0, board.Length: > 0 })
            return Refused(400);
        if (Find(request.corvane_id, request.password) is not { } account)
            return Refused();
        (account.save, account.is_linked) = (SavePrefix + FileOf($"{(int)request.auth_type}:{request.platform_uid}"), true);
        Keep(request.corvane_id, account);
        var answer = new DataSaveResponse { time = Now, country = country() };
        Merge(account.save, request, answer);
        answer.force_board_update = answer.new_board_data != null;
        return Ok(answer);
    }

    private HttpResponse Unlink(DataSaveRequest? request)
    {
        if (Find(request?.corvane_id, request?.password) is not { } account)
            return Refused();
        account.is_linked = false;
        Keep(request!.corvane_id, account);
        return Ok(new DataSaveResponse { time = Now, country = country() });
    }

    /// <summary>Of a linked kind it also deletes the shared game. Who is not known has nothing here.</summary>
    private HttpResponse Clear(DataSaveRequest? request)
    {
        if (string.IsNullOrEmpty(request?.corvane_id))
            return Refused();
        if (Find(request.corvane_id) is { } account)
        {
            if (!account.Accepts(request.password))
                return Refused();
            if (request.auth_type > AuthType.PASSWORD && account.save != "")
                files.Delete(account.save);
            files.Delete(FileOf(request.corvane_id));
        }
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
