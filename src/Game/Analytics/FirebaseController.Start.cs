/*
 * Initializes the user properties at start, passing firstSession as false every time.
 */
namespace VevazAzovaz.Analytics;

public sealed partial class FirebaseController
{
    private void ReportStart() => InitUserProperties(firstSession: false);
}
