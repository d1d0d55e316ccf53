/*
 * Checks that a theme whose event.json lacks DisplayOrder and NotificationDelayHours still loads
 * with the values of its event. The event's own JSON is stripped of both keys and written as the
 * carnival theme, then a load with an empty label is compared with a load of that theme.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RecurringEventsTests;

public class EventThemeTests
{
    /// <summary>Older versions had these two values in the code, so themes made for them don't contain them.</summary>
    [Fact]
    public void AThemeMadeForAnOlderVersionHasThePlaceAndTheNotificationDelayOfItsEvent()
    {
        using var game = new HeadlessGame();
        using var content = new ContentFolderCopy("events");
        var theme = JObject.Parse(Assets.ReadText($"events/{FeatureIDs.PinataParty}/event.json"));
        theme.Remove("DisplayOrder");
        theme.Remove("NotificationDelayHours");
        content.WriteFile("events/carnival/event.json", theme.ToString());

        var expected = LoadPinataParty(contentLabel: "");
        var loaded = LoadPinataParty("carnival");

        // Otherwise the comparison below would also pass if both loads left the values at zero.
        Assert.True(expected is { DisplayOrder: > 0, NotificationDelayHours: > 0 });
        Assert.Equal((expected.DisplayOrder, expected.NotificationDelayHours), (loaded.DisplayOrder, loaded.NotificationDelayHours));
    }

    private static PinataPartyContent LoadPinataParty(string contentLabel) =>
        RecurringEventContentReader.LoadContent<PinataPartyContent>(FeatureIDs.PinataParty, contentLabel)!;
}
