/*
 * Answers the game's account, coupon and leaderboard requests in-process, as HTTP statuses with
 * JSON. Answer picks a handler by path; SignIn and Update then find the account, check its
 * password, change the record and reply with it. An account is one JSON text that is read anew
 * through ITownFiles, so code that changes it must call Keep or the change is lost. Refusals
 * return before Keep and leave the stored account as it was.
 */
using System.Security.Cryptography;
using System.Text;
using static RibbonRoom.Backend.ApiModels;

namespace RibbonRoom.Backend;

/// <summary>Where the town keeps things: one text a player, written whole.</summary>
public interface ITownFiles
{
    IEnumerable<string> Names { get; }

    string? Read(string name);
    void Write(string name, string text);
    void Delete(string name);

    /// <summary>Copies a damaged text to where nothing overwrites it.</summary>
    void KeepAside(string name);
}

/// <summary>
/// The backend in the game itself. It speaks the server's wire format and needs no running game: files, people, clock, country and texts
/// are handed in.
/// </summary>
public sealed partial class TownServer(
    ITownFiles files,
    TownPeople people,
    string secret,
    Func<DateTime> clock,
    Func<string> country,
    Func<string, string> text
)
{
    /// <summary>
    /// A double, so that Age multiplies without int overflow: 30 days are 2,592,000,000 ms, above
    /// the int limit of 2,147,483,647.
    /// </summary>
    private const double MillisecondsADay = 86_400_000;
    private const string SavePrefix = "save-";

    /// <summary>With the open data folder, and everything else as the game has it.</summary>
    public static TownServer OfThisMachine() =>
        new(
            new TownFolder(),
            TownPeople.Load(),
            BuildConfig.Instance.BackendSecret,
            () => Device.UtcNow,
            () => Device.Country,
            key => Localizer.Text(key)
        );

    private long Now => DateUtils.TotalMilliseconds(clock());

    /// <summary>
    /// Patterns match from the first segment, so Url must begin with the path, without scheme or
    /// host. "/leaderboard/country/xx/limit/50?a=1" is split into the query "a=1" and five
    /// segments, of which Board gets "50"; the country segment is ignored.
    /// </summary>
    public HttpResponse Answer(HttpRequest request)
    {
        var (path, query) = request.Url.Split('?', 2) is [var before, var after] ? (before, after) : (request.Url, "");
        return path.Split('/', StringSplitOptions.RemoveEmptyEntries) switch
        {
            ["user", "save"] => Save(Body<DataSaveRequest>(request)),
            ["user", "social", "login"] => Link(Body<DataSaveRequest>(request)),
            ["user", "social", "logout"] => Unlink(Body<DataSaveRequest>(request)),
            ["user", "clear"] => Clear(Body<DataSaveRequest>(request)),
            ["user", "create" or "login"] => SignIn(Body<SigninRequest>(request), mayCreate: true),
            ["user", "score", "submit"] => SignIn(Body<SigninRequest>(request), mayCreate: false),
            ["user", "profile"] => Profile(Body<ProfileRequest>(request)),
            ["user", "update"] => Update(Body<UpdateRequest>(request)),
            ["user", "coupon"] => Coupons(request, query),
            ["user", "coupon", "use"] => UseCoupons(request, query),
            ["leaderboard", "limit", var limit] => Board(request, limit, isStreet: false),
            ["leaderboard", "country", _, "limit", var limit] => Board(request, limit, isStreet: true),
            _ => new(404, Error: "Not found"),
        };
    }

    /// <summary>
    /// Moves created back, by 172,800,000 ms for 2 days. It asks for no password, and an unknown id
    /// changes nothing.
    /// </summary>
    internal void Age(string id, int days)
    {
        if (Find(id) is not { } account)
            return;
        account.created -= (long)(days * MillisecondsADay);
        Keep(id, account);
    }

    /// <summary>
    /// The result can be null, so a handler must check it before use.
    /// </summary>
    private static T? Body<T>(HttpRequest request)
        where T : class => RecordCompletion.Of(JsonUtils.Deserialize<T>(request.Body ?? ""));

    private static HttpResponse Ok(object answer) => new(200, JsonUtils.ForceSerializeToJson(answer));

    private static HttpResponse Refused(int status = 403) => new(status, Error: "Refused");

    // An id comes from outside, so it never names a file.
    private static string FileOf(string id) => $"{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))}.json";

    private TownAccount? Find(string id) => Read<TownAccount>(FileOf(id));

    /// <summary>
    /// Gives null alike for an empty id, an unknown account and a wrong password, so callers cannot
    /// tell them apart.
    /// </summary>
    private TownAccount? Find(string? id, string? password) =>
        !string.IsNullOrEmpty(id) && Find(id) is { } account && account.Accepts(password ?? "") ? account : null;

    private T? Read<T>(string name)
        where T : class
    {
        if (files.Read(name) is not { } json)
            return null;
        var record = JsonUtils.Deserialize<T>(json);
        // A text that exists but does not parse is copied aside first, because SignIn may then
        // take the player for a new one and write a fresh account under the same name.
        if (record == null)
            files.KeepAside(name);
        return RecordCompletion.Of(record);
    }

    private void Keep(string id, TownAccount account) => files.Write(FileOf(id), JsonUtils.ForceSerializeToJson(account));

    // An account that is known already is signed into: the answer that told of it may have got lost.
    private HttpResponse SignIn(SigninRequest? request, bool mayCreate)
    {
        // The request's level is stored below, so the proof over kdw, level and xp has to hold
        // first.
        if (string.IsNullOrEmpty(request?.corvane_id) || !LevelProof.Holds(request.kdw, request.level, request.xp, secret))
            return Refused();
        var account = Find(request.corvane_id);
        if (account == null && mayCreate)
            account = TownAccount.Create(request.password, request.level, Now);
        // Also true for a null account, which is how a score for an unknown id is refused.
        if (account?.Accepts(request.password) != true)
            return Refused();
        // Needs the old stored level, so it must come before the assignment below: only a rise
        // from under LetterLevel adds the letter.
        if (account.level < LetterLevel && request.level >= LetterLevel)
            account.coupons.Add(WriteLetter());
        (account.level, account.is_tester, account.public_id) = (request.level, request.is_tester, PublicIdOf(request.corvane_id));
        Keep(request.corvane_id, account);
        return Describe(request.corvane_id, account);
    }

    private HttpResponse Update(UpdateRequest? request)
    {
        if (Find(request?.corvane_id, request?.password) is not { } account)
            return Refused();
        if (request!.display_name is { } name)
        {
            // Case is ignored, so "mira" is refused while another account is called "Mira". A name
            // that also fails Nickname.Fault gets 409, because this test comes first.
            if (people.Knows(name) || Others(account).Any(other => name.Equals(other.display_name, StringComparison.OrdinalIgnoreCase)))
                return Refused(409);
            if (Nickname.Fault(name) != null)
                return Refused(406);
            account.display_name = name;
        }
        account.is_tester = request.is_tester;
        Keep(request.corvane_id, account);
        return Describe(request.corvane_id, account);
    }
}
