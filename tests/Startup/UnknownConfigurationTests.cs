/*
 * Checks that a start without any configuration, neither from the cache nor from the service, does
 * not cost the player anything. The test gives the player things that belong to an event, notes
 * everything owned as text, and starts once with both sources broken. After a further start with a
 * working service, the text must be the same as before.
 */
using RibbonRoom.RecurringEvents;

namespace Tests.StartupTests;

/// <summary>One start without the configuration costs a moment: what it tells of is not there, but nothing of it is lost.</summary>
public sealed class UnknownConfigurationTests : IDisposable
{
    private const string PartyThing = "4101_2";
    /// <summary>
    /// The number of seconds in a day, so 4 * Days is 345,600 seconds.
    /// </summary>
    private const int Days = 86400;

    private readonly PlayedGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatIsNotKnownJustNowIsNotGone(bool isCacheDamaged)
    {
        Bench.AlsoRun("PinataParty", "DailyChallenge", "SpecialOffers");
        Bench.SetStore(true);
        var services = _game.OpenServices();
        _game.ReturnAt(11, 4 * Days);
        _game.Put(PartyThing, 3, 4);
        _game.Put(PartyThing, 3, 5);
        _game.User.ChangeActiveRewards(4101, 4, "test");
        // Without a current item for the daily challenge this is 0, and the step below is left
        // out.
        var jobThing = DailyChallengeHandlerManager.Current!.Day!.GetBoardItemDictionary().Keys.FirstOrDefault();
        if (jobThing > 0)
            _game.User.ChangeActiveRewards(jobThing, 1, "test");
        _game.Board.Save();
        _game.Step(1);
        var before = Owned();
        // Guards the comparison at the end, which would prove nothing if the things had not been
        // recorded in the first place.
        Assert.Contains(PartyThing, before);

        // The game is closed before its file is changed, so that it cannot write the file again
        // afterwards.
        _game.Close();
        if (isCacheDamaged)
            DataFiles.WriteText(ConfigStore.AllConfigEncryptFileName, "x");
        else
            DataFiles.Delete(ConfigStore.AllConfigEncryptFileName);
        // With a working service the start could simply fetch the configuration again, and the
        // case would not be tested.
        services.Configuration = ServiceMood.Failing;
        _game.Start();
        // Proves that the event is really unknown in this start, although its things still lie on
        // the board.
        Assert.Null(Live.Features!.GetHandler<IRecurringEventHandler>(FeatureIDs.PinataParty));
        // The things can be touched, and nothing comes of it.
        _game.Tap("3,4");
        _game.Tap("3,4");
        _game.Step(2);
        // What they are worth is not known either.
        var name = Bench.Visible("ActiveItemInfo/ItemDescription")!.Get<Label>()!.Text;
        Assert.NotEqual("", name);
        Assert.DoesNotContain("[", name);

        _game.Close();
        services.Configuration = ServiceMood.Well;
        _game.Start();
        Assert.NotNull(Live.Features!.GetHandler<IRecurringEventHandler>(FeatureIDs.PinataParty));
        // Compares the whole text, so a thing that was lost, moved, added or put in another order
        // makes the test fail.
        Assert.Equal(before, Owned());
    }

    /// <summary>
    /// Writes what the player has as five lines: items with their cells, active rewards, seen
    /// items, claimable items, and offers with whether they have ended. The record is read from the
    /// running game on each call, so it can be used before and after a restart.
    /// </summary>
    private string Owned()
    {
        var record = _game.Master.BoardEntity;
        return string.Join(
            '\n',
            string.Join(
                ' ',
                record.Positions.Where(place => place.Item != null).Select(place => $"{place.Index.x},{place.Index.y}:{place.Item}")
            ),
            string.Join(' ', record.User.ActiveRewards.Select(reward => $"{reward.SetID}_{reward.Level}")),
            string.Join(' ', record.SeenItemList),
            string.Join(' ', record.RewardClaimableItemList),
            string.Join(' ', record.GetOffers().Offers.Select(offer => $"{offer.OfferID} {offer.Ended}"))
        );
    }
}
