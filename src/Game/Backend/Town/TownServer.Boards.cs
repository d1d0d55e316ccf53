/*
 * Ranks a player among bots and the server's other accounts, for the profile, login and
 * leaderboard answers. Rows builds the sorted list without the player, RankOf counts those ahead
 * in it, and Board inserts the player at that rank. The list is rebuilt from files and clock at
 * each call, so one answer with both ranks builds it twice.
 */
using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

// Who stands where. Equals stand before the player: she gains a place by overtaking.
public sealed partial class TownServer
{
    /// <summary>
    /// The account is looked up by id and password together; a null request or a failed lookup is
    /// refused.
    /// </summary>
    private HttpResponse Profile(ProfileRequest? request) =>
        Find(request?.corvane_id, request?.password) is { } account
            ? Ok(
                new ProfileResponse
                {
                    rank = RankOf(account, false),
                    rank_country = RankOf(account, true),
                    has_coupons = account.coupons.Exists(coupon => coupon.is_active),
                }
            )
            : Refused();

    /// <summary>
    /// The ranks are counted from account.level, and public_id keeps the player's own file out of
    /// the count, so both must be current before this is called.
    /// </summary>
    private HttpResponse Describe(string id, TownAccount account) =>
        Ok(
            new LoginResponse
            {
                corvane_id = id,
                token = account.Token,
                display_name = account.display_name,
                country_code = country(),
                country = country(),
                level = account.level,
                rank = RankOf(account, false),
                rank_country = RankOf(account, true),
            }
        );

    private HttpResponse Board(HttpRequest request, string limitText, bool isStreet)
    {
        var id = request.Headers.GetValueOrDefault("user-id", "");
        // An unreadable limit and an unknown user-id header are both answered with 400.
        if (!int.TryParse(limitText, out var limit) || Find(id) is not { } account)
            return Refused(400);
        var rows = Rows(account, isStreet);
        // Ranks start at 1 and list positions at 0. Both calls need the same isStreet, or the rank
        // could point to a wrong place or past the end of the list.
        rows.Insert(RankOf(account, isStreet) - 1, Row(account));
        // Cut after the insertion, so the player takes up one of the places, or drops out if her
        // rank is beyond the limit.
        return Ok(new LeaderboardResponse { items = [.. rows.Take(limit)] });
    }

    /// <summary>
    /// With rows at 12, 10, 10 and 8, a player at level 10 has three at or above her and gets rank
    /// 4; on reaching 11 she gets rank 2.
    /// </summary>
    private int RankOf(TownAccount account, bool isStreet) => Rows(account, isStreet).Count(row => row.level >= account.level) + 1;

    /// <summary>All but the player, best first.</summary>
    private List<LeaderboardItem> Rows(TownAccount account, bool isStreet) =>
        [
            .. people
                .Board((Now - account.created) / MillisecondsADay, isStreet)
                .Select(neighbour => new LeaderboardItem
                {
                    id = PublicIdOf(neighbour.Name),
                    display_name = neighbour.Name,
                    level = neighbour.Level,
                    country_code = neighbour.IsStreet ? country() : "",
                })
                .Concat(Others(account).Select(Row))
                .OrderByDescending(row => row.level),
        ];

    /// <summary>
    /// Serves the player and the other accounts alike; they appear on both boards, under this
    /// server's country.
    /// </summary>
    private LeaderboardItem Row(TownAccount account) =>
        new()
        {
            id = account.public_id,
            display_name = account.display_name,
            level = account.level,
            country_code = country(),
        };

    /// <summary>The other players of this server. Who has no name yet is not listed.</summary>
    private IEnumerable<TownAccount> Others(TownAccount account) =>
        files
            .Names.Where(name => !name.StartsWith(SavePrefix, StringComparison.Ordinal))
            .Select(Read<TownAccount>)
            .OfType<TownAccount>()
            .Where(other => other.public_id != account.public_id && other.display_name != "");
}
