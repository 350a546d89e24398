Console.WriteLine("Tirro");
