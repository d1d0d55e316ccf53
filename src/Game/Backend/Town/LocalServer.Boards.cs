/*
 * Works out a player's place among the bots and the other accounts of this server, and builds the
 * leaderboard, profile and login answers from it. Neighbours merges both sources into one list
 * sorted by level, without the player; RanksOf counts who is ahead in it, and Board inserts the
 * player's own row at the matching position. The list is built anew from the files and the clock
 * at each call, so ranks are not stored anywhere.
 */
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// Who stands where. Equals stand before the player: she gains a place by overtaking.
public sealed partial class LocalServer
{
    /// <summary>
    /// Needs the account's token. A coupon that has been used stays in the list but no longer
    /// counts for has_coupons.
    /// </summary>
    private HttpResponse Profile(HttpRequest message, ProfileRequest? request)
    {
        if (FindHolder(message, request?.corvane_id) is not { } account)
            return Refused();
        var (rank, street) = RanksOf(account);
        return Ok(
            new ProfileResponse
            {
                rank = rank,
                rank_country = street,
                has_coupons = account.coupons.Exists(coupon => coupon.is_active),
            }
        );
    }

    /// <summary>
    /// The common answer to sign-in, score and update. The account's level and public_id must be
    /// set before the call: ranks are counted from the level, and public_id keeps the player's own
    /// file out of the neighbours.
    /// </summary>
    private HttpResponse Describe(string id, LocalServerAccount account)
    {
        var (rank, street) = RanksOf(account);
        return Ok(
            new LoginResponse
            {
                corvane_id = id,
                token = account.Token,
                display_name = account.display_name,
                country_code = country(),
                country = country(),
                level = account.level,
                is_tester = account.is_tester,
                rank = rank,
                rank_country = street,
            }
        );
    }

    private HttpResponse Board(HttpRequest request, string limitText, bool isStreet)
    {
        var id = request.Headers.GetValueOrDefault("user-id", "");
        // The limit is text from the path. A limit that is no number and an unknown player are
        // both answered with 400.
        if (!int.TryParse(limitText, out var limit) || Find(id) is not { } account)
            return Refused(400);
        // The street board drops neighbours from elsewhere; the town board keeps both kinds.
        var rows = Neighbours(account).Where(neighbour => neighbour.IsStreet || !isStreet).Select(neighbour => neighbour.Row).ToList();
        // The rows are sorted by level, so the count of those at or above the player's level is
        // also the index behind them. With rows at 12, 10 and 8, a player at level 10 goes to
        // index 2.
        rows.Insert(rows.Count(row => row.level >= account.level), Row(account));
        // The cut comes after the insertion, so the player's row counts towards the limit and is
        // missing if she stands below it.
        return Ok(new LeaderboardResponse { items = [.. rows.Take(limit)] });
    }

    private (int Town, int Street) RanksOf(LocalServerAccount account)
    {
        // TakeWhile relies on the descending order. For a player at level 10 and neighbours at 12
        // (street), 10 (town), 10 (street) and 8, three are ahead: town rank 4, street rank 3.
        var ahead = Neighbours(account).TakeWhile(neighbour => neighbour.Row.level >= account.level).ToList();
        return (ahead.Count + 1, ahead.Count(neighbour => neighbour.IsStreet) + 1);
    }

    /// <summary>All but the player, best first.</summary>
    private IEnumerable<(LeaderboardItem Row, bool IsStreet)> Neighbours(LocalServerAccount account) =>
        people
            .Board((Now - account.created) / MillisecondsADay)
            .Select(neighbour =>
                (
                    new LeaderboardItem
                    {
                        id = PublicIdOf(neighbour.Name),
                        display_name = neighbour.Name,
                        level = neighbour.Level,
                        country_code = neighbour.IsStreet ? country() : "",
                    },
                    neighbour.IsStreet
                )
            )
            .Concat(Others(account).Select(other => (Row(other), true)))
            .OrderByDescending(neighbour => neighbour.Item1.level);

    /// <summary>
    /// Also used for the other accounts, so they are shown with this server's country, in line with
    /// Neighbours counting them as street.
    /// </summary>
    private LeaderboardItem Row(LocalServerAccount account) =>
        new()
        {
            id = account.public_id,
            display_name = account.display_name,
            level = account.level,
            country_code = country(),
        };

    /// <summary>The other players of this server. Who has no name yet is not listed.</summary>
    private IEnumerable<LocalServerAccount> Others(LocalServerAccount account) =>
        files
            .Names.Where(name => !name.StartsWith(SavePrefix, StringComparison.Ordinal))
            .Select(Read<LocalServerAccount>)
            .OfType<LocalServerAccount>()
            .Where(other => other.public_id != account.public_id && other.display_name != "");
}
