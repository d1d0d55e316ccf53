namespace VevazAzovaz.Board;

public partial class BoardController;
