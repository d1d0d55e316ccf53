namespace RibbonRoom;

/// <summary>The devices of the testers.</summary>
public class TestersConfig
{
    public List<Tester> Testers = [];

    public bool IsTester(string idfa) => Testers.Exists(tester => tester.TesterID == idfa);
}

/// <summary>A tester's advertising id, with a name to remember it by.</summary>
public class Tester
{
    public string Name = "";
    public string TesterID = "";
}
