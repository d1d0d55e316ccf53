/*
 * Answers the game's backend requests locally, with accounts and shared games kept as JSON texts
 * in ITownFiles. Answer picks a handler by path; the handler parses the body, finds the account
 * and checks its token or, at sign-in, its key, then changes the record and writes it back with
 * Keep. Accounts are read from the files anew for each lookup, so a change that isn't kept is
 * lost. Sign-in and score reports must also carry a valid level signature, and both end in Note,
 * which stores the level and describes the account.
 */
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>Where the town keeps things: one text a player, written whole.</summary>
public interface ITownFiles
{
    /// <summary>
    /// Holds accounts and shared games alike; readers tell them apart by SavePrefix.
    /// </summary>
    IEnumerable<string> Names { get; }

    /// <summary>
    /// Null means that there is no such text, which Read&lt;T&gt; passes on as a missing record.
    /// </summary>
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
public sealed partial class LocalServer(
    ITownFiles files,
    LeaderboardBots people,
    string secret,
    Func<DateTime> clock,
    Func<string> country,
    Func<string, string> text,
    bool isHerOwn = false
)
{
    private const double MillisecondsADay = 86_400_000;
    /// <summary>
    /// Marks shared games. Account files are named by uppercase hex digits, so they can't begin
    /// with it, and Others can skip the games by name.
    /// </summary>
    private const string SavePrefix = "save-";

    /// <summary>With the open data folder, and everything else as the game has it.</summary>
    /// <param name="isHerOwn">Who asks can read and write these files anyway, so that a lost key shuts her out of nothing.</param>
    public static LocalServer OfThisMachine(bool isHerOwn = false) =>
        new(
            new TownFolder(),
            LeaderboardBots.Load(),
            BuildConfig.Instance.BackendSecret,
            () => Device.UtcNow,
            () => Device.Country,
            key => Localizer.Text(key),
            isHerOwn
        );

    /// <summary>
    /// Unix-style milliseconds are what created and the coupon times are compared with, so new
    /// times should come from here.
    /// </summary>
    private long Now => DateUtils.TotalMilliseconds(clock());

    /// <summary>
    /// Matches the whole path, so an address with scheme and host ends in 404. Empty segments are
    /// dropped: /user/save and user/save are the same. The country segment of the leaderboard path
    /// is ignored.
    /// </summary>
    public HttpResponse Answer(HttpRequest request)
    {
        // Splits at the first question mark: user/coupon?user_id=a gives the path user/coupon and
        // the query user_id=a. Without one the query is empty.
        var (path, query) = request.Url.Split('?', 2) is [var before, var after] ? (before, after) : (request.Url, "");
        return path.Split('/', StringSplitOptions.RemoveEmptyEntries) switch
        {
            ["user", "save"] => Save(request, Body<DataSaveRequest>(request)),
            ["user", "social", "login"] => Link(request, Body<DataSaveRequest>(request)),
            ["user", "social", "logout"] => Unlink(request, Body<DataSaveRequest>(request)),
            ["user", "clear"] => Clear(request, Body<DataSaveRequest>(request)),
            ["user", "create"] => SignIn(request, Body<SigninRequest>(request), mayCreate: true),
            ["user", "login"] => SignIn(request, Body<SigninRequest>(request), mayCreate: false),
            ["user", "score", "submit"] => SubmitScore(request, Body<SigninRequest>(request)),
            ["user", "profile"] => Profile(request, Body<ProfileRequest>(request)),
            ["user", "update"] => Update(request, Body<UpdateRequest>(request)),
            ["user", "coupon"] => Coupons(request, query),
            ["user", "coupon", "use"] => UseCoupons(request, query),
            ["leaderboard", "limit", var limit] => Board(request, limit, isStreet: false),
            ["leaderboard", "country", _, "limit", var limit] => Board(request, limit, isStreet: true),
            _ => new(404, Error: "Not found"),
        };
    }

    /// <summary>
    /// Makes an account older by moving its creation back, which moves the neighbours on, as their
    /// levels follow from its age. An unknown id is ignored.
    /// </summary>
    internal void Age(string id, int days)
    {
        if (Find(id) is not { } account)
            return;
        account.created -= (long)(days * MillisecondsADay);
        Keep(id, account);
    }

    /// <summary>
    /// The result may be null, so handlers must check it; many do so through FindHolder, which
    /// refuses a null id.
    /// </summary>
    private static T? Body<T>(HttpRequest request)
        where T : class => MissingValueFiller.Of(JsonUtils.Deserialize<T>(request.Body ?? ""));

    private static HttpResponse Ok(object answer) => new(200, JsonUtils.ForceSerializeToJson(answer));

    /// <summary>
    /// 401 stands for a missing account or a wrong token; other reasons pass their own status.
    /// </summary>
    private static HttpResponse Refused(int status = 401) => new(status, Error: "Refused");

    // An id comes from outside, so it never names a file.
    private static string FileOf(string id) => $"{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))}.json";

    /// <summary>
    /// Checks no token. Handlers that act for a player go through FindHolder, or compare token and
    /// key themselves as SignIn does.
    /// </summary>
    private LocalServerAccount? Find(string id) => Read<LocalServerAccount>(FileOf(id));

    /// <summary>The account, if the request shows its token. An id and the password that follows from it prove nothing.</summary>
    private LocalServerAccount? FindHolder(HttpRequest request, string? id) =>
        !string.IsNullOrEmpty(id) && Find(id) is { } account && account.IsToken(TokenOf(request)) ? account : null;

    /// <summary>
    /// The header's whole value is the token, with no scheme word before it; a missing header gives
    /// an empty text.
    /// </summary>
    private static string TokenOf(HttpRequest request) => request.Headers.GetValueOrDefault("Authorization", "");

    private T? Read<T>(string name)
        where T : class
    {
        if (files.Read(name) is not { } json)
            return null;
        var record = JsonUtils.Deserialize<T>(json);
        // Callers take null for a missing record and may write a new one under the same name, so
        // the damaged text has to be copied first.
        if (record == null)
            files.KeepAside(name);
        return MissingValueFiller.Of(record);
    }

    /// <summary>
    /// Replaces the whole record. The id must be the one the account was found by, or a second file
    /// appears.
    /// </summary>
    private void Keep(string id, LocalServerAccount account) => files.Write(FileOf(id), JsonUtils.ForceSerializeToJson(account));

    /// <summary>
    /// The signature ties level and XP to the server's secret, so a changed level no longer passes.
    /// It says nothing of who the player is; token and key do that.
    /// </summary>
    private bool IsSound([NotNullWhen(true)] SigninRequest? player) =>
        !string.IsNullOrEmpty(player?.corvane_id) && LevelSignature.Holds(player.kdw, player.level, player.xp, secret);

    // Who signs up again shows her key: the answer that brought her token has got lost.
    private HttpResponse SignIn(HttpRequest request, SigninRequest? player, bool mayCreate)
    {
        if (!IsSound(player))
            return Refused(403);
        var key = request.Headers.GetValueOrDefault(MasterApiController.KeyHeader, "");
        // A known account opens by its token or by the key bound to it. With isHerOwn, a create
        // request with any non-empty key opens it too, and that key is then bound.
        if (Find(player.corvane_id) is not { } account)
        {
            if (!mayCreate)
                return Refused(404);
            account = LocalServerAccount.Create(player.password, player.level, Now);
            account.Bind(key);
        }
        else if (!account.IsToken(TokenOf(request)) && !account.IsKey(key) && !(isHerOwn && mayCreate && key != ""))
            return Refused();
        // A request without a key leaves the bound one as it is.
        if (key != "")
            account.Bind(key);
        return Note(player, account);
    }

    /// <summary>
    /// The signature is checked before the account, so a bad one gives 403 even with a valid token.
    /// </summary>
    private HttpResponse SubmitScore(HttpRequest request, SigninRequest? player) =>
        !IsSound(player) ? Refused(403)
        : FindHolder(request, player.corvane_id) is { } account ? Note(player, account)
        : Refused();

    private HttpResponse Note(SigninRequest player, LocalServerAccount account)
    {
        // Compares the old level with the new, so this must run before the level is overwritten.
        // Going from 2 to 3 or from 1 to 5 brings one letter, from 3 to 4 none.
        if (account.level < LetterLevel && player.level >= LetterLevel)
            account.coupons.Add(WriteLetter());
        (account.level, account.is_tester, account.public_id) = (player.level, player.is_tester, PublicIdOf(player.corvane_id));
        // Stores letter, level and public_id in one write, before the answer tells the game of
        // them.
        Keep(player.corvane_id, account);
        return Describe(player.corvane_id, account);
    }

    private HttpResponse Update(HttpRequest message, UpdateRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        // A null name means no change of name; is_tester is overwritten either way.
        if (request!.display_name is { } name)
        {
            // A taken name gives 409, and is looked for before the name's form, which gives 406.
            // Others leaves out the player herself, so she may send her own name again or change
            // its case.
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
