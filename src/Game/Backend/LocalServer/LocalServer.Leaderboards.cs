/*
 * Computes the leaderboard and both ranks anew for each request from the bots and the other
 * accounts on this server. GetRowsOfOtherPlayersHighestLevelFirst merges and sorts them,
 * GetLeaderboard inserts the player's own row, and GetRanks counts the rows ahead for the profile
 * and account responses. Both must treat equal levels the same way, or the rank would differ from
 * the place in the list.
 */
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// Handles requests for leaderboards and ranks. Other players of the same level are listed above the player.
public sealed partial class LocalServer
{
    private HttpResponse GetProfile(HttpRequest httpRequest, ProfileRequest? request)
    {
        if (FindAuthenticatedAccount(httpRequest, request?.corvane_id) is not { } account)
            return CreateErrorResponse();
        var (rank, countryRank) = GetRanks(account);
        return CreateResponse(
            new ProfileResponse
            {
                rank = rank,
                rank_country = countryRank,
                has_coupons = account.coupons.Exists(coupon => coupon.is_active),
            }
        );
    }

    private HttpResponse CreateResponseWithAccount(string id, LocalServerAccount account)
    {
        var (rank, countryRank) = GetRanks(account);
        return CreateResponse(
            new AccountResponse
            {
                corvane_id = id,
                token = account.Token,
                display_name = account.display_name,
                country_code = country(),
                country = country(),
                level = account.level,
                is_tester = account.is_tester,
                rank = rank,
                rank_country = countryRank,
            }
        );
    }

    private HttpResponse GetLeaderboard(HttpRequest request, string maxRowsText, bool isCountryOnly)
    {
        // Text that isn't an integer is refused. Zero or less gives an empty list, because Take
        // then returns nothing.
        if (!int.TryParse(maxRowsText, out var limit))
            return CreateErrorResponse(400);
        var account = FindAccount(request.Headers.GetValueOrDefault("user-id", ""));
        if (account == null)
            return CreateErrorResponse(400);
        var listedRows = GetRowsOfOtherPlayersHighestLevelFirst(account).Where(other => !isCountryOnly || other.IsSameCountry);
        var rows = listedRows.Select(other => other.Row).ToList();
        // With others at levels 9, 7, 7 and 5 and the player at 7, three rows are ahead and the
        // player's row gets index 3. A limit of 3 would cut it off.
        var rowsAhead = rows.Count(row => row.level >= account.level);
        rows.Insert(rowsAhead, CreatePlayerRow(account));
        return CreateResponse(new LeaderboardResponse { items = [.. rows.Take(limit)] });
    }

    private (int World, int Country) GetRanks(LocalServerAccount account)
    {
        // TakeWhile can stop at the first lower level only because the rows are sorted. ToList
        // keeps the second count from reading the account files again. With others at 9 (abroad),
        // 7 (same country) and 5, a player at 7 gets ranks 3 and 2.
        var rowsAhead = GetRowsOfOtherPlayersHighestLevelFirst(account).TakeWhile(other => other.Row.level >= account.level).ToList();
        return (rowsAhead.Count + 1, rowsAhead.Count(other => other.IsSameCountry) + 1);
    }

    private IEnumerable<(LeaderboardPlayer Row, bool IsSameCountry)> GetRowsOfOtherPlayersHighestLevelFirst(LocalServerAccount account)
    {
        // The divisor is a double, so parts of a day count: 36 hours give 1.5.
        var ageDays = (CurrentTimeMs - account.created) / MillisecondsPerDay;
        var botRows = bots.GetRankedBots(ageDays)
            .Select(bot => (Row: CreateBotRow(bot.Name, bot.Level, bot.IsSameCountry), bot.IsSameCountry));
        // Accounts store no country, so they all count as being in the server's.
        var playerRows = FindOtherAccountsWithDisplayName(account).Select(other => (Row: CreatePlayerRow(other), IsSameCountry: true));
        // The sort is stable: bots stay ahead of accounts with the same level.
        return botRows.Concat(playerRows).OrderByDescending(other => other.Row.level);
    }

    private LeaderboardPlayer CreateBotRow(string name, int level, bool isSameCountry) =>
        new()
        {
            id = GetPublicPlayerId(name),
            display_name = name,
            level = level,
            country_code = isSameCountry ? country() : "",
        };

    private LeaderboardPlayer CreatePlayerRow(LocalServerAccount account) =>
        new()
        {
            id = account.public_id,
            display_name = account.display_name,
            level = account.level,
            country_code = country(),
        };

    /// <summary>
    /// Shared saves lie among the same files, so they are filtered out by prefix before anything is
    /// read as an account. OfType drops the null that ReadJsonFile returns for an unreadable file.
    /// </summary>
    private IEnumerable<LocalServerAccount> FindOtherAccountsWithDisplayName(LocalServerAccount account) =>
        files
            .FileNames.Where(name => !name.StartsWith(CloudSaveFilePrefix, StringComparison.Ordinal))
            .Select(ReadJsonFile<LocalServerAccount>)
            .OfType<LocalServerAccount>()
            .Where(other => other.public_id != account.public_id && other.display_name != "");
}
