using System.Security.Cryptography;
using System.Text;
using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

/// <summary>Where the town keeps its accounts: one text a player.</summary>
public interface ITownFiles
{
    string? Read(string name);
    void Write(string name, string text);
    void Delete(string name);
}

/// <summary>
/// The backend in the game itself. It speaks the server's wire format and needs no running game: clock, files and people are handed in.
/// </summary>
public sealed partial class TownServer(ITownFiles files, TownPeople people, string secret, Func<DateTime> clock, Func<string> country)
{
    private const double MillisecondsADay = 86_400_000;

    private long Now => DateUtils.TotalMilliseconds(clock());

    public HttpResponse Answer(HttpRequest request) =>
        request.Url.Split('/', StringSplitOptions.RemoveEmptyEntries) switch
        {
            ["user", "save"] => Ok(new DataSaveResponse { time = Now, country = country() }),
            ["user", "clear"] => Clear(Body<ProfileRequest>(request)),
            ["user", "create" or "login"] => SignIn(Body<SigninRequest>(request), mayCreate: true),
            ["user", "score", "submit"] => SignIn(Body<SigninRequest>(request), mayCreate: false),
            ["user", "profile"] => Profile(Body<ProfileRequest>(request)),
            ["user", "update"] => Update(Body<UpdateRequest>(request)),
            ["leaderboard", "limit", var limit] => Board(request, limit, isStreet: false),
            ["leaderboard", "country", _, "limit", var limit] => Board(request, limit, isStreet: true),
            _ => new(404, Error: "Not found"),
        };

    internal void Age(string id, int days)
    {
        if (Find(id) is not { } account)
            return;
        account.created -= (long)(days * MillisecondsADay);
        Keep(id, account);
    }

    private static T? Body<T>(HttpRequest request)
        where T : class => JsonUtils.Deserialize<T>(request.Body ?? "");

    private static HttpResponse Ok(object answer) => new(200, JsonUtils.ForceSerializeToJson(answer));

    private static HttpResponse Refused(int status = 403) => new(status, Error: "Refused");

    // An id comes from outside, so it never names a file.
    private static string FileOf(string id) => $"{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))}.json";

    private TownAccount? Find(string id) => files.Read(FileOf(id)) is { } text ? JsonUtils.Deserialize<TownAccount>(text) : null;

    private TownAccount? Find(string? id, string? password) =>
        !string.IsNullOrEmpty(id) && Find(id) is { } account && account.Accepts(password ?? "") ? account : null;

    private void Keep(string id, TownAccount account) => files.Write(FileOf(id), JsonUtils.ForceSerializeToJson(account));

    // An account that is known already is signed into: the answer that told of it may have got lost.
    private HttpResponse SignIn(SigninRequest? request, bool mayCreate)
    {
        if (string.IsNullOrEmpty(request?.corvane_id) || !LevelProof.Holds(request.kdw, request.level, request.xp, secret))
            return Refused();
        var account = Find(request.corvane_id);
        if (account == null && mayCreate)
            account = TownAccount.Create(request.password, Now);
        if (account?.Accepts(request.password) != true)
            return Refused();
        account.level = request.level;
        Keep(request.corvane_id, account);
        return Describe(request.corvane_id, account);
    }

    private HttpResponse Clear(ProfileRequest? request)
    {
        if (string.IsNullOrEmpty(request?.corvane_id) || Find(request.corvane_id)?.Accepts(request.password) == false)
            return Refused();
        files.Delete(FileOf(request.corvane_id));
        return Ok(new ClearSaveResponse { is_success = true });
    }

    private HttpResponse Update(UpdateRequest? request)
    {
        if (Find(request?.corvane_id, request?.password) is not { } account)
            return Refused();
        if (request!.display_name is { } name)
        {
            if (people.Knows(name))
                return Refused(409);
            if (Nickname.Fault(name) != null)
                return Refused(406);
            account.display_name = name;
            Keep(request.corvane_id, account);
        }
        return Describe(request.corvane_id, account);
    }
}
